import { textOf } from '#core/data/json-values.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { setting } from './tenant-settings.ts';

/** The phone numbers on which customers reach the shop. */
export const shopPhonesSetting = setting('shop.phones', (stored): readonly string[] =>
  (Array.isArray(stored) ? stored : [])
    .filter((phone) => typeof phone === 'string' || typeof phone === 'number')
    .map((phone) => formatPhone(String(phone).trim(), { bare: true }))
    .filter((phone) => phone !== ''),
);

export const shopEmailSetting = setting('shop.email', (stored) => textOf(stored)?.trim() || undefined);

/** The name and currency as changed since the shop was opened. `shopWatchProvider` copies them into the session. */
export const shopNameSetting = setting('shop.name', (stored) => textOf(stored)?.trim() || undefined);
export const shopCurrencySetting = setting('shop.currency', textOf);

/** The shop's name for places with little room. */
export const shortNameSetting = setting('shop.short_name', (stored) => textOf(stored)?.trim() || undefined);
