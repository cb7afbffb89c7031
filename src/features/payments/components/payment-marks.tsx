import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { notSynced } from '#core/l10n/messages.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import type { PaymentListItem } from '../data/list-payments.ts';
import { reversed } from '../texts.ts';

type Marked = Pick<PaymentListItem, 'number' | 'isReversed' | 'localDirty'>;

/** A payment's number, with badges if it was reversed or has not been sent to the server. */
export function PaymentMarks({ payment: { number, isReversed, localDirty } }: { payment: Marked }) {
  const t = useText();
  return (
    <Row gap={1}>
      {isolate(number)}
      {isReversed && <StatusBadge tone="cancelled" label={t(reversed)} size="s" />}
      {localDirty && <StatusBadge tone="pending" label={t(notSynced)} size="s" />}
    </Row>
  );
}
