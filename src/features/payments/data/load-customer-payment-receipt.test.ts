/*
 * Checks that the receipt of a payment on account shows the repair's share and the credit left,
 * and that a payment tied to a repair gives no such receipt.
 */
import { expect, it } from 'vitest';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { insert } from '#core/db/write.ts';
import { testShop } from '#core/sync/test-shop.ts';
import { deviceOf } from '#documents/testing/device-of.ts';
import { loadCustomerPaymentReceipt } from './load-customer-payment-receipt.ts';

it('says which repairs a payment on account was for, and what is left of it', async () => {
  const { db } = testShop();
  const row = { tenantId: 'shop', createdAt: 1, updatedAt: 1 };
  const paid = {
    ...row,
    customerId: 'c',
    currency: 'DZD',
    receivedAt: 1,
    amount: 1000,
    type: 'partial',
  } as const;
  const repair = { customerId: 'c', currency: 'DZD', trackingToken: 't', receivedAt: 1, statusChangedAt: 1 };
  // Both payments are 1000, and both have an allocation to the same repair, but only `q` names it
  // in `caseId`. `p` has 600 of its 1000 allocated and `q` all of it, so the expected credit is
  // (1000 - 600) + (1000 - 1000) = 400.
  await db.batch([
    insert(customers, { ...row, id: 'c', name: 'Atlas' }),
    insert(cases, { ...row, ...repair, id: 'r', reference: 'ATL-1' }),
    insert(payments, { ...paid, id: 'p', number: 'P1', method: 'cash' }),
    insert(payments, { ...paid, id: 'q', number: 'P2', method: 'cash', caseId: 'r' }),
    insert(paymentAllocations, { ...row, id: 'x', paymentId: 'p', caseId: 'r', amount: 600 }),
    insert(paymentAllocations, { ...row, id: 'y', paymentId: 'q', caseId: 'r', amount: 1000 }),
  ]);
  expect(await loadCustomerPaymentReceipt(deviceOf(db), 'p')).toMatchObject({
    ...{ customerName: 'Atlas', allocations: [{ label: 'ATL-1', amount: 600 }], customerCredit: 400 },
  });
  // `q` exists and is not deleted, so it is its `caseId` that makes the result undefined.
  expect(await loadCustomerPaymentReceipt(deviceOf(db), 'q')).toBeUndefined();
});
