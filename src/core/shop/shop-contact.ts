import { textOf } from '#core/data/json-values.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { setting } from './tenant-settings.ts';

/** The numbers that customers reach the shop on, as they are read. A stored one need not be a text. */
export const shopPhonesSetting = setting('shop.phones', (stored): readonly string[] =>
  (Array.isArray(stored) ? stored : [])
    .filter((phone) => typeof phone === 'string' || typeof phone === 'number')
    .map((phone) => formatPhone(String(phone).trim(), { bare: true }))
    .filter((phone) => phone !== ''),
);

export const shopEmailSetting = setting('shop.email', (stored) => textOf(stored)?.trim() || undefined);

/** What the shop has said of itself since it was opened. The session has it too: see `shopWatchProvider`. */
export const shopNameSetting = setting('shop.name', (stored) => textOf(stored)?.trim() || undefined);
export const shopCurrencySetting = setting('shop.currency', textOf);

/** What the shop is called where there is little room. */
export const shortNameSetting = setting('shop.short_name', (stored) => textOf(stored)?.trim() || undefined);
