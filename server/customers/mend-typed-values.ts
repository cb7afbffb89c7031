import { cleanedText } from '#core/data/cleaned-text.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { inShop, type ShopAccess } from '../in-shop.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/**
 * Older versions of the app corrected a phone number in its row, but the column `phone` cannot change. So it kept the
 * old number, while `phone_digits` holds the digits of the new one.
 */
const spoiled = sql`phone LIKE '+%' AND phone_digits <> '' AND phone <> '+' || phone_digits`;

export async function mendNumbers(shop: ShopWriter, where: Sql): Promise<void> {
  for (const { id, customerId, phoneDigits } of await shop.find(
    customerPhones,
    sql`(${where}) AND ${spoiled}`,
  )) {
    const phone = `+${phoneDigits}`;
    // Somebody may have typed the new number again, because they still saw the old one.
    const again = await shop.find(customerPhones, sql`customer_id = ${customerId} AND phone = ${phone}`);
    if (again.length > 0) await shop.delete(customerPhones, id);
    else await shop.update(customerPhones, id, { phone });
  }
}

/** Names that were pasted with invisible characters, which no search finds. */
const marked = sql`name GLOB ${'*[\u200b\u200e\u200f\u202a-\u202e\u2066-\u2069]*'}`;

async function mendNames(shop: ShopWriter): Promise<void> {
  for (const { id, name: pasted } of await shop.find(customers, marked)) {
    const name = cleanedText(pasted).trim();
    // Some names consist of invisible characters only.
    if (name) await shop.update(customers, id, { name, searchName: normaliseSearchName(name) });
  }
}

/** Repairs phone numbers and names that older versions of the app stored wrongly, in all shops. */
export async function mendTypedValues(context: ShopAccess): Promise<void> {
  const shops = await context.database.all(
    sql`SELECT tenant_id FROM ${customerPhones} WHERE ${spoiled} UNION SELECT tenant_id FROM ${customers} WHERE ${marked}`,
    pick(customers, 'tenantId'),
  );
  for (const { tenantId } of shops) {
    await inShop(context, tenantId, async (shop) => {
      await mendNumbers(shop, sql`1`);
      await mendNames(shop);
    });
  }
}
