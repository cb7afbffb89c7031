import { sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';

/** The main number of the customer `cu`, or another of theirs if somebody else has answered there. */
export const numberToCall = sql`COALESCE((SELECT p.phone FROM ${customerPhones} p
  WHERE p.customer_id = cu.id AND p.deleted_at IS NULL AND p.flagged_wrong_number_at IS NULL
  ORDER BY p.phone IS NOT cu.primary_phone, p.created_at, p.id LIMIT 1), cu.primary_phone)`;
