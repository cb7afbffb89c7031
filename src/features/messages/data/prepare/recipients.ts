import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { takesMessages } from '#core/phone/phone.ts';
import type { MessageChannel } from '../message-settings.ts';

/** The customer's phone numbers that can receive messages, the main one first. */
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
  // The main number is used if its row has not arrived yet. If the row exists, it was marked as wrong.
  return rows.some(({ phone }) => phone === primaryPhone) ? [] : [primaryPhone];
}

/** The channel by which a message reaches this phone: the wanted one, unless its owner has no WhatsApp. */
export async function channelTo(
  read: Reader,
  { customerId, phone }: { readonly customerId: string; readonly phone: string },
  wanted: MessageChannel,
): Promise<MessageChannel> {
  const without = sql`${customerPhones} WHERE customer_id = ${customerId} AND phone = ${phone}
    AND ${notDeleted()} AND NOT is_whatsapp`;
  return (await countRows(read, without)) > 0 ? 'sms' : wanted;
}
