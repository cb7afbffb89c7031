/*
 * Lists a customer's deleted payments as rows with a badge, below the live ones in
 * `CustomerPaymentsPanel`. It watches its own provider, so it fills in independently of that list.
 */
import { mdiCashRemove } from '@mdi/js';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { customerDeletedPaymentsProvider } from '../data/deleted-payments.ts';

/**
 * French is masculine for “paiement” and Arabic feminine for “دفعة”, so the word fits a payment
 * and not just any record.
 */
const deleted = text('Supprimé', 'Deleted', 'محذوفة');

/** What somebody has taken from a customer and deleted again: when, by whom and why. */
export function DeletedPayments({ customerId }: { customerId: string }) {
  const t = useText();
  const format = useFormats();
  // While loading, or if loading fails without data, this is an empty list and no rows appear.
  // Unlike `PaymentRows`, it shows no skeleton, error or “none” note, so a customer without
  // deleted payments sees nothing extra.
  const payments = useWatch(customerDeletedPaymentsProvider(customerId)).data ?? [];
  return (
    <div>
      {payments.map(({ id, number, amount, deletedAt, deletedByName, deletedReason }) => (
        <SectionRow
          key={id}
          start={<Icon path={mdiCashRemove} />}
          label={
            <Row gap={1}>
              {isolate(number)}
              <StatusBadge tone="cancelled" label={t(deleted)} size="s" />
            </Row>
          }
          detail={joinFacts([format.money(amount), format.dateTime(deletedAt), deletedByName, deletedReason])}
          testId={`payment-deleted-${id}`}
        />
      ))}
    </div>
  );
}
