import { priceTiers } from '#core/codes/sales.ts';
import { setting } from '#core/shop/tenant-settings.ts';

/** Whether the shop sells at the counter at all. */
export const salesEnabledSetting = setting('sales.enabled', true);

export const defaultTierSetting = setting('sales.default_price_tier', priceTiers.read);

/** Whether a sale can be voided on its own day only. */
export const voidSameDaySetting = setting('sales.void_same_day_only', true);

/** Whether the counter may sell more of a part than there is. */
export const allowNegativeStockSetting = setting('stock.allow_negative', true);
