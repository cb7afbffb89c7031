import { readObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { quotes } from '#core/db/tables/quotes.ts';
import { roundToStep } from '#core/money/round-to-step.ts';
import type { PriceSettings } from '#core/shop/price-settings.ts';

type Figures = Pick<Row<typeof quotes>, 'taxTotal' | 'total' | 'roundingAdjustment'>;

/**
 * How the total of a quote is worked out. A draft follows the shop's settings. Once a customer has the quote, a correction of it
 * changes nothing that it does not mention.
 */
export function termsOf<Settings extends PriceSettings>(
  quote: Figures & Pick<Row<typeof quotes>, 'terms'> & { readonly status: string },
  usual: Settings,
): Settings {
  if (quote.status === 'draft') return usual;
  return { ...usual, ...(quote.terms === null ? termsBehind(quote, usual) : readObject(quote.terms)) };
}

/** The terms of a quote from a version that did not keep them, as its amounts show them. */
function termsBehind({ taxTotal, total, roundingAdjustment }: Figures, { roundTotalTo }: PriceSettings) {
  const steps = [roundTotalTo, 1_00, 5_00, 10_00, 50_00, 100_00];
  const isRoundedTo = (step: number) => roundToStep(total - roundingAdjustment, step) === total;
  return { taxEnabled: taxTotal > 0, roundTotalTo: steps.find(isRoundedTo) ?? 1 };
}

/** These terms as the row of a quote keeps them. */
export function keptTerms({ taxEnabled, defaultTaxRate, roundTotalTo }: PriceSettings): string {
  return JSON.stringify({ taxEnabled, defaultTaxRate, roundTotalTo });
}
