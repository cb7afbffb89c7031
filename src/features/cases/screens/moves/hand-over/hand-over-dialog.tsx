/*
 * Opens the hand-over and leads it through its two steps, the form and then the closing screen.
 * The data is read before the dialog appears, and the dialog watches the repair and its bill
 * itself, so later changes reach the form. The only state kept here is the status with which the
 * hand-over ended.
 */
import { useState } from 'react';
import type { CaseStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { endMessageOffer } from '#features/messages/index.ts';
import { casePartLinesProvider } from '#features/parts/data/index.ts';
import { caseSharesProvider, customerCreditProvider } from '#features/payments/data/index.ts';
import { billedCaseProvider } from '../../../data/bill/case-content.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { caseDetailProvider } from '../../../data/detail/case-detail.ts';
import { HandOverFields } from './hand-over-fields.tsx';
import { HandedOver } from './handed-over.tsx';
import { handOver } from './texts.ts';

/** Hands the devices of a repair over to their customer, and collects payment and signature. */
export async function openHandOver(
  container: Container,
  { id, customerId }: Pick<CaseSummary, 'id' | 'customerId'>,
): Promise<unknown> {
  endMessageOffer(container);
  // Waits for what the form and its parts need, so that the dialog does not open half empty and
  // fill up piece by piece.
  await untilRead(container, [
    caseDetailProvider(id),
    billedCaseProvider(id),
    casePartLinesProvider(id),
    caseSharesProvider(id),
    customerCreditProvider(customerId),
  ]);
  return showModal(container, <HandOverDialog caseId={id} />, { size: 'l', fullScreenOnPhone: true });
}

function HandOverDialog({ caseId }: { caseId: string }) {
  const t = useText();
  const detail = useWatch(caseDetailProvider(caseId)).data;
  const billed = useWatch(billedCaseProvider(caseId)).data;
  // Undefined while the form is open. `HandOverFields` sets it through `onDone` once the hand-over
  // is saved.
  const [end, setEnd] = useState<CaseStatus>();
  // Has to be tested before the form: detail and bill are still there after saving, and the form
  // would otherwise stay in place.
  if (detail && end) return <HandedOver repair={detail.summary} end={end} />;
  if (detail && billed) return <HandOverFields detail={detail} billed={billed} onDone={setEnd} />;
  // Stands in for the form as long as the detail or the bill is missing.
  return (
    <ModalScaffold title={t(handOver)}>
      <Skeleton variant="detail" count={3} padding={0} />
    </ModalScaffold>
  );
}
