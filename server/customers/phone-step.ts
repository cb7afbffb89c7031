import { customerPhones } from '#core/db/tables/customer-phones.ts';
import type { Step } from '../sync/apply-operation.ts';

/** A number that came for somebody who was anonymised meanwhile has arrived empty, and goes. */
export const phoneStep: Step = async (shop, { entity_id: id }) => {
  const phone = await shop.read(customerPhones, id);
  if (phone?.phone === '' && phone.deletedAt === null) await shop.delete(customerPhones, id);
};
