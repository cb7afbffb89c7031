import { sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import type { Step } from '../sync/apply-operation.ts';
import { mendNumbers } from './mend-typed-values.ts';

/** Removes a phone number that is empty because its customer was anonymised, or that a colleague has already added. */
export const phoneStep: Step = async (shop, { op, entity_id: id }) => {
  await mendNumbers(shop, sql`id = ${id}`);
  const phone = await shop.read(customerPhones, id);
  if (!phone || phone.deletedAt !== null) return;
  const isKnown =
    op === 'create' &&
    (
      await shop.find(
        customerPhones,
        sql`customer_id = ${phone.customerId} AND phone = ${phone.phone} AND id <> ${id}`,
      )
    ).length > 0;
  if (phone.phone === '' || isKnown) await shop.delete(customerPhones, id);
};
