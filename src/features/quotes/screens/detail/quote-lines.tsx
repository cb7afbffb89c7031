import { useFormats } from '#core/l10n/use-formats.ts';
import type { Currency } from '#core/money/currency.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { QuoteLine } from '../../data/read/quote-detail.ts';

/** Lines of a quote, each with its quantity and price. */
export function QuoteLines({ lines, currency }: { lines: readonly QuoteLine[]; currency: Currency }) {
  const format = useFormats();
  return lines.map(({ id, name, qty, unitPrice, lineTotal }) => (
    <SectionRow
      key={id}
      label={name}
      detail={`${format.quantity(qty)} × ${format.money(unitPrice, currency)}`}
      end={<MoneyText amount={lineTotal} currency={currency} />}
    />
  ));
}
