import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { judgeNumber } from '#features/customers/data/index.ts';
import type { Step } from '../sync/apply-operation.ts';

/** Whoever speaks to a stranger, or to the customer after all, tells so of the number for everybody. */
export const contactStep: Step = async (shop, { entity_id: id }) => {
  const contact = await shop.read(caseContacts, id);
  if (!contact) return;
  for (const { id: phoneId, ...judged } of await judgeNumber(shop.tx, contact)) {
    await shop.update(customerPhones, phoneId, judged);
  }
};
