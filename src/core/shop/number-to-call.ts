import { nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';

/** The main number of the customer `cu`, or another of theirs if somebody else has answered there. */
export const numberToCall = sql`COALESCE((SELECT p.phone FROM ${customerPhones} p
  WHERE p.customer_id = cu.id AND p.deleted_at IS NULL AND p.flagged_wrong_number_at IS NULL
  ORDER BY p.phone IS NOT cu.primary_phone, p.created_at, p.id LIMIT 1), cu.primary_phone)`;

export async function readNumberToCall(read: Reader, customerId: string): Promise<string | null> {
  const found = sql`SELECT ${numberToCall} AS phone FROM ${customers} cu WHERE cu.id = ${customerId}`;
  return (await read.first(found, { phone: nullable(string()) }))?.phone ?? null;
}
