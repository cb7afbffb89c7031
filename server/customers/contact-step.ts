import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { findMisjudgedNumbers } from '#features/customers/data/index.ts';
import type { Step } from '../sync/apply-operation.ts';

/** After a call, marks the number as wrong or right for the whole shop, by who answered. */
export const contactStep: Step = async (shop, { entity_id: id }) => {
  const contact = await shop.read(caseContacts, id);
  if (!contact) return;
  for (const { id: phoneId, ...judged } of await findMisjudgedNumbers(shop.tx, contact)) {
    await shop.update(customerPhones, phoneId, judged);
  }
};
