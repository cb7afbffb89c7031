import { isJsonObject } from '#core/data/json.ts';
import type { Currency } from '#core/money/currency.ts';
import { boolSetting, intSetting, type TenantSettings, textSetting } from './tenant-settings.ts';

/** How the shop makes its totals. Rates are in basis points: 1900 is 19 %. */
export interface PriceSettings {
  readonly taxEnabled: boolean;
  readonly pricesIncludeTax: boolean;
  readonly defaultTaxRate: number;
  /** What a line can be taxed with: nothing, then the shop's own rates. */
  readonly taxRates: readonly number[];
  /** The step that totals are rounded to, in centimes. */
  readonly roundTotalTo: number;
}

const algerianRates = [
  { code: 'tva19', percent: 19 },
  { code: 'tva9', percent: 9 },
];

export function priceSettingsOf(settings: TenantSettings, currency: Currency): PriceSettings {
  const stored = settings['tax.rates'];
  const rates = (Array.isArray(stored) ? stored : algerianRates).filter(isJsonObject).flatMap((rate) => {
    const percent = typeof rate.percent === 'string' ? Number(rate.percent) || 0 : rate.percent;
    return typeof percent === 'number' ? [{ code: rate.code, basisPoints: Math.round(percent * 100) }] : [];
  });
  const defaultCode = textSetting(settings, 'tax.default_rate') ?? 'tva19';
  return {
    taxEnabled: boolSetting(settings, 'tax.enabled', false),
    pricesIncludeTax: boolSetting(settings, 'tax.prices_include_tax', true),
    defaultTaxRate: rates.findLast(({ code }) => code === defaultCode)?.basisPoints ?? 0,
    taxRates: [...new Set([0, ...rates.map(({ basisPoints }) => basisPoints)])],
    roundTotalTo: intSetting(settings, 'pricing.round_total_to', currency === 'DZD' ? 100 : 1),
  };
}
