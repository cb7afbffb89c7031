import { readObject } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { quotes } from '#core/db/tables/quotes.ts';
import type { PriceSettings } from '#core/shop/price-settings.ts';

/**
 * How the total of a quote is worked out. A draft follows the shop's settings. Once a customer has the quote, a correction of it
 * changes nothing that it does not mention.
 */
export function termsOf<Settings extends PriceSettings>(
  { status, terms }: Pick<Row<typeof quotes>, 'terms'> & { readonly status: string },
  usual: Settings,
): Settings {
  return status === 'draft' ? usual : { ...usual, ...readObject(terms) };
}

/** These terms as the row of a quote keeps them. */
export function keptTerms({ taxEnabled, defaultTaxRate, roundTotalTo }: PriceSettings): string {
  return JSON.stringify({ taxEnabled, defaultTaxRate, roundTotalTo });
}
