import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { parsePhone } from '#core/phone/phone.ts';

/** The numbers on which a customer can read a message, as they are stored: the main one first. */
export async function findRecipients(
  read: Reader,
  customerId: string,
  primaryPhone: string | null,
): Promise<string[]> {
  const rows = await read.all(
    sql`SELECT phone, flagged_wrong_number_at FROM ${customerPhones}
        WHERE customer_id = ${customerId} AND ${notDeleted()}
        ORDER BY phone IS NOT ${primaryPhone}, created_at, id`,
    pick(customerPhones, 'phone', 'flaggedWrongNumberAt'),
  );
  const right = rows.filter(({ flaggedWrongNumberAt }) => flaggedWrongNumberAt === null);
  const found = right.map(({ phone }) => phone).filter(takesMessages);
  if (found.length > 0 || !primaryPhone || !takesMessages(primaryPhone)) return found;
  // Its row may have yet to arrive. Where it is there, the number turned out to be a stranger's.
  return rows.some(({ phone }) => phone === primaryPhone) ? [] : [primaryPhone];
}

/** Whether a number is one of a mobile phone. Only those of Algeria tell. */
function takesMessages(text: string): boolean {
  const phone = parsePhone(text);
  return phone !== undefined && (phone.countryCode !== '213' || /^[567]/.test(phone.national));
}
