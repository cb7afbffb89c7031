/*
 * Follows a deposit of 2,000 DA on a repair that the customer refuses, from the decision to the
 * customer's credit. The case is written straight into the shop's data as already inspected, and a
 * browser does the rest. The hand-over is opened twice: the first time it is abandoned with a
 * higher fee in it, the second time it is completed with no fee at all. The surplus shown is what
 * the deposit leaves after the diagnosis fee.
 */
import { it } from 'vitest';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, says } from './steps.ts';

it.skipIf(!hasBrowser)('says what becomes of a deposit when a device goes back as it came', async () => {
  const shop = await testShop();
  const { caseId, customerId } = await addInspected(shop);
  const page = await newDevice(shop.address, { width: 390 });

  await open(page, `/cases/${caseId}`);
  await press(page, 'case-next');
  await press(page, 'decision-1-refuse');
  await says(page, 'decision-deposit', '2 000 DA');
  await press(page, 'contact-channel-visit');
  await press(page, 'contact-outcome-refused');
  await press(page, 'contact-save');
  // The same button opens the next step, so the contact dialog has to be gone before it is pressed
  // again.
  await page.getByTestId('contact-save').waitFor({ state: 'detached' });

  // A higher fee is named, but the customer does not pay it.
  await press(page, 'case-next');
  // The deposit of 2,000 DA less the diagnosis fee of 500 DA.
  await says(page, 'handover-surplus', '1 500 DA');
  await page.getByTestId('handover-fee-1').fill('3000');
  // A fee of 3,000 DA is more than the deposit covers, so there is something to collect.
  await press(page, 'handover-collect');
  await says(page, 'payment-summary', '3 000 DA');
  await press(page, 'payment-cancel');
  await page.getByTestId('payment-cancel').waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
  // Leaving the hand-over with a changed fee asks for confirmation first.
  await press(page, 'tvx-confirm-danger.confirm');
  await page.getByTestId('handover-confirm').waitFor({ state: 'detached' });

  await press(page, 'case-next');
  // Back at 1,500 DA: neither the fee of 3,000 DA nor the cancelled payment has been kept.
  await says(page, 'handover-surplus', '1 500 DA');
  await page.getByTestId('handover-fee-1').fill('0');
  // With the fee waived, nothing is taken from the deposit, and all of it goes to the customer's
  // credit at the end.
  await says(page, 'handover-surplus', '2 000 DA');
  await press(page, 'handover-item-1');
  await press(page, 'handover-confirm');
  await press(page, 'handover-close');

  await open(page, `/customers/${customerId}`);
  await press(page, 'customer-tab-payments');
  await says(page, 'customer-payments-credit', '2 000 DA');
});

/** A repair that was looked at: it would cost 9,000 DA, its diagnosis costs 500 DA, and 2,000 DA were left as a deposit. */
async function addInspected({ context }: TestShop) {
  const { now } = context;
  return inShop(context, sampleShop.id, async (shop) => {
    const branchId = sampleShop.branches[0].id;
    const customerId = await shop.create(customers, { name: 'Zoubida' });
    // Shared by the case and the payment, so that both carry the same customer, branch, currency
    // and time of receipt.
    const common = { receivedAt: now(), currency: 'DZD', customerId, branchId } as const;
    const repair = { reference: 'MNT-000001', status: 'inspected', trackingToken: 't' } as const;
    const caseId = await shop.create(cases, { ...common, ...repair, statusChangedAt: now() });
    const device = { caseId, caseCycleId: caseId, itemIndex: 1, labelCode: 'MNT-000001-1', branchId };
    // In hundredths of a dinar, as all amounts here: 900_000 is 9,000 DA and 50_000 is 500 DA.
    const priced = { reportedProblem: 'Écran cassé', proposedPrice: 900_000, diagnosisFee: 50_000 };
    await shop.create(caseItems, { ...device, ...priced });
    const deposit = { number: 'PAY-000001', amount: 200_000, method: 'cash', type: 'deposit' } as const;
    const paymentId = await shop.create(payments, { ...common, ...deposit, caseId });
    // Ties the whole payment to the case. Its amount equals that of the payment, so no part of the
    // deposit is left unassigned.
    await shop.create(paymentAllocations, { paymentId, caseId, amount: 200_000, branchId });
    return { caseId, customerId };
  });
}
