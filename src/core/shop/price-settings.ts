/*
 * Turns a shop's stored settings into the values for working out its totals, with a default for
 * what is missing. The default rate is stored as a code, so the list of rates is read first and
 * the code is then looked up in it.
 */
import { isJsonObject } from '#core/data/json.ts';
import { textOf, wholeOf } from '#core/data/json-values.ts';
import type { Currency } from '#core/money/currency.ts';
import { setting, type TenantSettings } from './tenant-settings.ts';

/** How the shop works out its totals. Rates are in basis points: 1900 is 19 %. */
export interface PriceSettings {
  readonly taxEnabled: boolean;
  readonly pricesIncludeTax: boolean;
  readonly defaultTaxRate: number;
  /** The tax rates to choose from: 0, then the shop's own. */
  readonly taxRates: readonly number[];
  /** The step to which totals are rounded, in centimes. */
  readonly roundTotalTo: number;
}

const algerianRates = [
  { code: 'tva19', percent: 19 },
  { code: 'tva9', percent: 9 },
];

const isTaxed = setting('tax.enabled', false);
const includesTax = setting('tax.prices_include_tax', true);
const taxRates = setting('tax.rates', readRates);
const defaultRate = setting('tax.default_rate', textOf);
const roundTotalTo = setting('pricing.round_total_to', wholeOf);

/**
 * A default code that matches no rate gives 0, and of two rates with the same code the last one
 * counts. The set keeps 0 in front and lists equal rates once.
 */
export function priceSettingsOf(settings: TenantSettings, currency: Currency): PriceSettings {
  const rates = taxRates.of(settings);
  const defaultCode = defaultRate.of(settings) ?? 'tva19';
  return {
    taxEnabled: isTaxed.of(settings),
    pricesIncludeTax: includesTax.of(settings),
    defaultTaxRate: rates.findLast(({ code }) => code === defaultCode)?.basisPoints ?? 0,
    taxRates: [...new Set([0, ...rates.map(({ basisPoints }) => basisPoints)])],
    roundTotalTo: roundTotalTo.of(settings) ?? (currency === 'DZD' ? 100 : 1),
  };
}

/**
 * Only a value that is no array falls back to `algerianRates`; an empty array stays empty.
 * Rounding gives whole basis points: 1.1 * 100 is slightly more than 110 in floating point.
 */
function readRates(stored: unknown) {
  return (Array.isArray(stored) ? stored : algerianRates).filter(isJsonObject).flatMap((rate) => {
    const percent = typeof rate.percent === 'string' ? Number(rate.percent) || 0 : rate.percent;
    return typeof percent === 'number' ? [{ code: rate.code, basisPoints: Math.round(percent * 100) }] : [];
  });
}
