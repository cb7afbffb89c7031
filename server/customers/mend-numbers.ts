import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { inShop, type ShopAccess } from '../in-shop.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/**
 * Older versions of the app corrected a number in its row, whose number is fixed: it kept the old one, beside the digits
 * of the new. Those are what somebody typed.
 */
const spoiled = sql`phone LIKE '+%' AND phone_digits <> '' AND phone <> '+' || phone_digits`;

export async function mendNumbers(shop: ShopWriter, where: Sql): Promise<void> {
  for (const { id, customerId, phoneDigits } of await shop.find(
    customerPhones,
    sql`(${where}) AND ${spoiled}`,
  )) {
    const phone = `+${phoneDigits}`;
    // Whoever saw the old number again may have typed the new one once more.
    const again = await shop.find(customerPhones, sql`customer_id = ${customerId} AND phone = ${phone}`);
    if (again.length > 0) await shop.delete(customerPhones, id);
    else await shop.update(customerPhones, id, { phone });
  }
}

/** Gives customers of all shops the numbers that were typed for them. */
export async function mendAllNumbers(context: ShopAccess): Promise<void> {
  const shops = await context.database.all(
    sql`SELECT DISTINCT tenant_id FROM ${customerPhones} WHERE ${spoiled}`,
    pick(customerPhones, 'tenantId'),
  );
  for (const { tenantId } of shops) await inShop(context, tenantId, (shop) => mendNumbers(shop, sql`1`));
}
