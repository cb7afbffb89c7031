import { priceTiers } from '#core/codes/sales.ts';
import { setting } from '#core/shop/tenant-settings.ts';

/** Whether the shop sells at the counter. */
export const salesEnabledSetting = setting('sales.enabled', true);

export const defaultTierSetting = setting('sales.default_price_tier', priceTiers.read);

/** Whether a sale can only be voided on the day it was made. */
export const voidSameDaySetting = setting('sales.void_same_day_only', true);

/** Whether more pieces of a part can be sold than the stock holds. */
export const allowNegativeStockSetting = setting('stock.allow_negative', true);
