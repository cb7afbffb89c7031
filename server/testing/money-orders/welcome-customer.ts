/*
 * Puts one customer, two repairs and a cash deposit straight into the server's database, then
 * settles them in the same transaction. The work runs through the counter's stock method, which
 * syncs afterwards, so the device knows these rows before the first action of a test.
 */
import { newId } from '#core/data/new-id.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { settle } from '../../rules/settle.ts';
import type { Counter } from '../open-counter.ts';
import type { Customer } from './actions.ts';

/** Creates a customer who already has a credit of 1000. */
export async function welcomeCustomer(counter: Counter): Promise<Customer> {
  // Ids are chosen up front because the rows point at each other: a cycle names its case before
  // that case is created, and the case then names the cycle.
  const customer = { id: newId(), ready: newId(), pending: newId() };
  const repairs = [
    [customer.ready, 'ready_for_pickup', { decision: 'accepted', agreedPrice: 5000 }],
    [customer.pending, 'pending', { diagnosisFee: 500 }],
  ] as const;
  await counter.stock(async (shop) => {
    const common = { currency: 'DZD', receivedAt: shop.now } as const;
    await shop.create(customers, { id: customer.id, name: 'Amine Toumi' });
    for (const [id, status, priced] of repairs) {
      const intake = { ...common, reference: id, trackingToken: id, statusChangedAt: shop.now };
      const currentCycleId = await shop.create(caseCycles, { caseId: id, number: 1, openedAt: shop.now });
      await shop.create(cases, { ...intake, id, status, currentCycleId, customerId: customer.id });
      const device = {
        caseId: id,
        caseCycleId: currentCycleId,
        itemIndex: 1,
        labelCode: id,
        reportedProblem: 'Écran',
      };
      await shop.create(caseItems, { ...device, ...priced });
    }
    const left = { ...common, customerId: customer.id, method: 'cash', type: 'deposit' } as const;
    await shop.create(payments, { ...left, number: 'PAY-0', amount: 1000 });
    // Comes last, once the repairs, their prices and the deposit are all there to be settled.
    await settle(shop, counter.server.shopRules.rules);
  });
  return customer;
}
