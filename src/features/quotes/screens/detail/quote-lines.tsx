/*
 * Turns the lines of a quote into rows without a frame around them, so that a device section and
 * the counter section can both place them among their own rows.
 */
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Currency } from '#core/money/currency.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { QuoteLine } from '../../data/read/quote-detail.ts';
import { discount } from './texts.ts';

/** Lines of a quote, each with its quantity, price and discount. */
export function QuoteLines({ lines, currency }: { lines: readonly QuoteLine[]; currency: Currency }) {
  const t = useText();
  const format = useFormats();
  return lines.map(({ id, name, qty, unitPrice, lineTotal }) => {
    // The discount is derived from what the line lacks to its full price: 2 × 500 with a line
    // total of 900 gives -100, which is shown with its minus sign. A difference of zero or more
    // adds no discount text.
    const discounted = lineTotal - qty * unitPrice;
    return (
      <SectionRow
        key={id}
        label={name}
        detail={joinFacts([
          `${format.quantity(qty)} × ${format.money(unitPrice, currency)}`,
          discounted < 0 && `${t(discount)} ${format.money(discounted, currency)}`,
        ])}
        end={<MoneyText amount={lineTotal} currency={currency} />}
      />
    );
  });
}
