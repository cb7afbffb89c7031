import type { Container } from '#core/providers/index.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { offerCaseMessage } from '#features/messages/index.ts';
import { caseReaderProvider } from '../../data/case-reader.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import { DiagnosisForm } from './diagnosis-form.tsx';

/** Asks what was found on a repair's devices. Once all are diagnosed, the repair counts as inspected. */
export async function openDiagnosis(container: Container, { id }: Pick<CaseSummary, 'id'>): Promise<void> {
  const detail = await container.read(caseReaderProvider)(id);
  if (!detail) return;
  await showModal(container, <DiagnosisForm detail={detail} />, { fullScreenOnPhone: true });
  const after = await container.read(caseReaderProvider)(id);
  if (after && givenUp(after) > givenUp(detail)) void offerCaseMessage(container, id, 'not_repairable');
}

function givenUp(detail: CaseDetail): number {
  return devicesOfCurrentCycle(detail).filter(({ decision }) => decision === 'not_repairable').length;
}
