import type { Reader } from '#core/db/database.ts';
import { currencyOf } from '#core/money/currency.ts';
import { beginBill } from '#core/money/visit-bill.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';

/** The bill of a visit that begins now: the shop's present terms, which hold until the visit ends. */
export async function billByTodaysTerms(
  read: Reader,
  tenantId: string,
  { currency }: { readonly currency: string },
): Promise<string> {
  return beginBill(priceSettingsOf(await readTenantSettings(read, tenantId), currencyOf(currency)));
}
