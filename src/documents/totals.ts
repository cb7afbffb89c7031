import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import { shownAmount } from '#core/money/format-money.ts';
import { formatPercent } from '#core/money/percent.ts';
import { docBlocks, docFigure } from './blocks.ts';
import type { DocBlock } from './document.ts';
import type { DocumentPage } from './print-document.ts';
import * as texts from './texts.ts';

export interface RateSum {
  readonly rateBp: number;
  readonly amount: number;
}

export interface Totals {
  readonly currency: Currency;
  readonly total: number;
  /** The tax by rate. Undefined if the shop charges no tax. */
  readonly taxes?: readonly RateSum[] | undefined;
  readonly pricesIncludeTax: boolean;
  /** The total before the discount, if there is one. */
  readonly subtotal?: number;
  readonly fees?: number;
  readonly discount?: number;
  readonly rounding?: number;
}

const otherFees = text('Frais divers', 'Other fees', 'رسوم أخرى');

/** The total, and the amounts that lead to it. They add up as they are printed, which is in whole dinars. */
export function totalsBlocks({ t }: DocumentPage, totals: Totals): DocBlock[] {
  const { currency, taxes, subtotal, fees = 0, discount = 0 } = totals;
  const money = (amount: number) => t.money(amount, currency);
  const shown = (amount: number) => shownAmount(amount, currency);
  const added = (amount: number) => shown(amount) - amount;
  const taxTotal = sumOf(taxes ?? [], ({ amount }) => shown(amount));
  const addedToTax = totals.pricesIncludeTax ? 0 : sumOf(taxes ?? [], ({ amount }) => added(amount));
  const total = shown(totals.total);
  // What rounding adds to the total, less what it adds to the figures above.
  const rounding =
    (totals.rounding ?? 0) + added(totals.total) + added(discount) - added(subtotal ?? 0) - addedToTax;
  const withoutTax = total - rounding - taxTotal;
  return docBlocks(
    subtotal !== undefined && docFigure(t.join(texts.subtotal), money(subtotal)),
    fees !== 0 && docFigure(t.join(otherFees), money(fees)),
    discount !== 0 && docFigure(t.join(texts.discount), t.discount(discount, currency)),
    taxes && [
      docFigure(t.join(texts.totalWithoutTax), money(withoutTax)),
      ...taxes.map(({ rateBp, amount }) =>
        docFigure(t.join(texts.tax, { rate: percent(rateBp) }), money(amount)),
      ),
    ],
    // Dinars are printed without centimes, so a small rounding would appear as 0.
    money(rounding) !== money(0) && docFigure(t.join(texts.rounding), money(rounding)),
    docFigure(t.join(taxes ? texts.totalWithTax : texts.total), money(total), { style: 'title' }),
  );
}

function percent(rateBp: number): string {
  return formatPercent(rateBp, 'fr', { bare: true });
}

/** Adds up amounts with the same rate. The highest rate comes first. */
export function sumByRate(amounts: readonly RateSum[]): RateSum[] {
  const sums = new Map<number, number>();
  for (const { rateBp, amount } of amounts) sums.set(rateBp, (sums.get(rateBp) ?? 0) + amount);
  return [...sums].map(([rateBp, amount]) => ({ rateBp, amount })).sort((a, b) => b.rateBp - a.rateBp);
}
