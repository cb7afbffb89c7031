import { priceTierLetters, saleStatuses } from '#core/codes/sales.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { UnsyncedMark } from '#core/ui/list/unsynced-mark.tsx';
import type { SaleSummary } from '../../data/history/sale-summary.ts';
import { saleNotSynced } from '../../texts.ts';
import { owes, toSettle } from './texts.ts';

/** A sale's number, with a mark if the sale, or its void, is not with the server yet. */
export function SaleNumber({ sale: { number, localDirty } }: { sale: SaleSummary }) {
  return (
    <Row gap={1}>
      {localDirty && <UnsyncedMark words={saleNotSynced} />}
      {isolate(number)}
    </Row>
  );
}

/** The letter of the price tier. Retail has none. */
export function TierLetter({ sale: { priceTier } }: { sale: Pick<SaleSummary, 'priceTier'> }) {
  return priceTier === 'retail' ? null : <strong>{priceTierLetters[priceTier]}</strong>;
}

/** Whether a sale is completed, voided or partly unpaid. */
export function SaleStanding({ sale, align }: { sale: SaleSummary; align: 'start' | 'end' }) {
  const t = useText();
  const format = useFormats();
  return (
    <Stack gap={1} align={align}>
      {sale.lacksDevice ? (
        <StatusBadge tone="refused" label={t(toSettle)} size="s" />
      ) : (
        <SaleBadge sale={sale} size="s" />
      )}
      {sale.owed > 0 && <Note>{t(owes, { amount: format.money(sale.owed) })}</Note>}
    </Stack>
  );
}

interface SaleBadgeProps {
  sale: SaleSummary;
  size: 's' | 'm';
  testId?: string;
}

export function SaleBadge({ sale: { status }, size, testId }: SaleBadgeProps) {
  const t = useText();
  return (
    <StatusBadge
      tone={status === 'voided' ? 'cancelled' : 'completed'}
      label={t(saleStatuses.labels[status])}
      size={size}
      testId={testId}
    />
  );
}

/** An amount of a sale, struck out if the sale was voided. */
export function SaleAmount({ sale: { status }, amount }: { sale: SaleSummary; amount: number | null }) {
  const money = <MoneyText amount={amount} />;
  return status === 'voided' ? <s>{money}</s> : money;
}
