/*
 * Loads the case first and then opens the form with it, as the form takes its starting devices
 * from a loaded case.
 */
import type { Container } from '#core/providers/index.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import { DiagnosisForm } from './diagnosis-form.tsx';

/** Asks for the diagnosis of a repair's devices. */
export async function openDiagnosis(container: Container, { id }: Pick<CaseSummary, 'id'>): Promise<void> {
  const detail = await container.load(caseDetailProvider(id));
  // If there is no case to show, nothing opens and the promise still resolves.
  if (detail) await showModal(container, <DiagnosisForm opened={detail} />, { fullScreenOnPhone: true });
}
