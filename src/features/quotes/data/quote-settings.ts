/*
 * Gathers what quotes need from the shop's stored settings into one object, together with the
 * price settings and the currency.
 */
import { type PriceTier, priceTiers } from '#core/codes/sales.ts';
import { type Currency, shopCurrencyProvider } from '#core/money/currency.ts';
import { service } from '#core/providers/index.ts';
import { type PriceSettings, priceSettingsOf } from '#core/shop/price-settings.ts';
import { setting, tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { validityDaysSetting } from './expiry.ts';

/** Whether the shop writes quotes. */
export const quotesEnabledSetting = setting('quotes.enabled', true);

const defaultTierSetting = setting('quotes.default_price_tier', priceTiers.read);

/**
 * Because this extends the price settings, `termsOf` can replace the tax and rounding terms for a
 * sent quote and still return the other fields here.
 */
export interface QuoteSettings extends PriceSettings {
  readonly isEnabled: boolean;
  readonly validityDays: number;
  readonly defaultTier: PriceTier;
  readonly currency: Currency;
}

export const quoteSettingsProvider = service('quoteSettings', (ref): QuoteSettings => {
  const settings = ref.watch(tenantSettingsProvider);
  // The currency is read first since the price settings are worked out from it as well.
  const currency = ref.watch(shopCurrencyProvider);
  return {
    ...priceSettingsOf(settings, currency),
    currency,
    isEnabled: quotesEnabledSetting.of(settings),
    validityDays: validityDaysSetting.of(settings),
    defaultTier: defaultTierSetting.of(settings),
  };
});
