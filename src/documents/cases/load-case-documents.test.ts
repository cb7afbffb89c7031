/*
 * Checks what a repair looks like once its stored rows are turned into document data, and who may
 * load it. The first test takes one repair through several stages in the same database and
 * container, so each expectation builds on the rows written before it. The second test uses
 * separate repairs that differ in one condition each, to pin down the rule for members with
 * limited access.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { someRow } from '#core/db/test-database.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { deviceOf } from '../testing/device-of.ts';
import { someShop } from '../testing/some-papers.ts';
import { loadCaseDocumentsForPrint } from './load-case-documents.ts';

it('reads a reopened repair with what its documents show, as it was saved a moment ago', async () => {
  const { db, writer } = testWriter();
  const customerId = await writer.create(customers, { name: 'Amel', primaryPhone: '+213555123456' });
  // Cycle 1 takes its openedAt from receivedAt here, and a tracking link needs a token that is not
  // empty.
  const id = await writer.create(cases, {
    reference: 'ATL-1',
    customerId,
    currency: 'DZD',
    trackingToken: 'abc',
    receivedAt: 1,
    statusChangedAt: 1,
    extraFees: 500,
  });
  // No cycle row is created for 'first': cyclesOf builds cycle 1 from the repair's own columns.
  const device = { caseId: id, caseCycleId: 'first', itemIndex: 1, labelCode: 'A', reportedProblem: 'Écran' };
  const first = await writer.create(caseItems, { ...device, brand: 'Samsung', accessories: '["sim"]' });
  const container = deviceOf(db);
  expect(await loadCaseDocumentsForPrint(container, id)).toMatchObject({
    shop: someShop,
    customerName: 'Amel',
    customerPhone: '+213555123456',
    payments: [],
    quoteVersion: 1,
    devices: [{ label: 'Samsung', accessories: ['sim'], offer: undefined }],
    cycles: [{ number: 1, openedAt: 1, closedAt: null, besides: { fees: 0 } }],
    // Nobody has accepted the price yet, but the quote that they sign has to name the fees.
    besidesOffer: { fees: 500 },
    trackingLink: expect.stringMatching(/^http.+\/t\/.+/),
  });

  // The repair is reopened. The labour is free this time, but a part is not, and one payment was for two repairs.
  const caseCycleId = await writer.create(caseCycles, {
    caseId: id,
    number: 2,
    openedAt: 5,
  });
  const place = { caseId: id, cycle: 2 };
  // The price of 700 is stored although the labour is free; describe turns it into 0 for the
  // documents.
  const again = {
    itemIndex: 1,
    labelCode: 'R1',
    reportedProblem: 'Encore',
    laborPrice: 700,
    laborFree: true,
    reopenedFromItemId: first,
    accessories: '["sim"]',
  };
  // The accepted decision makes the 500 of extra fees due in this visit, where cycle 1 had 0 while
  // its price was pending.
  const caseItemId = await writer.create(caseItems, {
    ...place,
    ...again,
    caseCycleId,
    decision: 'accepted',
  });
  // The documented amount is worked out as 2 × 150 = 300. The same part is stored twice, and the
  // returned one must not show up below.
  const part = { name: 'Nappe', qty: 2, sellPrice: 150, lineTotal: 300 };
  await writer.create(caseParts, { ...place, ...part, caseItemId });
  await writer.create(caseParts, { ...place, ...part, caseItemId, state: 'returned' });
  // Until currentCycle is 2, cyclesOf drops the stored second cycle, and quoteVersion counts the
  // offers of cycle 1.
  await writer.update(cases, id, { currentCycle: 2 });
  // Another 300 were paid in a branch whose payments this device does not get.
  await db.run(sql`UPDATE ${cases} SET paid_total = 1400 WHERE id = ${id}`);
  const paid = { amount: 900, type: 'partial', method: 'cash' } as const;
  // P2 names no repair and reaches this one through an allocation of 400 out of 900. P3 has two
  // allocations: 900 for the repair and -200 for what became credit. With the reversed P1 left
  // out, the known payments come to 400 + 900 - 200 = 1100, which is 300 short of the stored total
  // of 1400.
  await db.batch([
    someRow(quoteVersions, {
      id: 'q',
      caseId: id,
      caseItemId,
      cycle: 2,
      version: 3,
      amount: 250,
      laborPrice: 700,
    }),
    // Earlier offers have their own numbers.
    someRow(quoteVersions, { id: 'old', caseId: id, caseItemId: first, version: 4, amount: 900 }),
    someRow(payments, { ...paid, id: 'a', number: 'P1', caseId: id, isReversed: true }),
    someRow(payments, { ...paid, id: 'b', number: 'P2', receivedAt: 2, stampDutyAmount: 9 }),
    someRow(payments, { ...paid, id: 'c', number: 'P3', caseId: id, receivedAt: 3, stampDutyAmount: 9 }),
    someRow(paymentAllocations, { id: 'x', paymentId: 'b', caseId: id, amount: 400 }),
    someRow(paymentAllocations, { id: 'y', paymentId: 'c', caseId: id, amount: 900 }),
    someRow(paymentAllocations, { id: 'z', paymentId: 'c', caseId: id, amount: -200 }),
    // Meanwhile, a stranger has answered on the main number.
    someRow(customerPhones, { id: 'm', customerId, phone: '+213555123456', flaggedWrongNumberAt: 4 }),
    someRow(customerPhones, { id: 'n', customerId, phone: '+213555123457' }),
  ]);

  // The container has loaded this repair before, so the new rows appear only because the loader
  // refreshes its query. The missing 300 comes first, as a payment without a number. The single
  // offer of cycle 2 has version 3, so quoteVersion is 1 + (3 - 1) = 3, and version 4 of the
  // earlier visit does not count.
  expect(await loadCaseDocumentsForPrint(container, id)).toMatchObject({
    currentCycle: 2,
    customerPhone: '+213555123457',
    cycles: [{ openedAt: 1 }, { number: 2, openedAt: 5, besides: { fees: 500 } }],
    quoteVersion: 3,
    devices: [
      { id: first, cycle: 1 },
      {
        cycle: 2,
        // The card that came with the device last time is left out until somebody has checked.
        accessories: [],
        laborPrice: 0,
        parts: [{ name: 'Nappe', amount: 300 }],
        offer: { amount: 250, laborPrice: 0 },
        offers: [{ at: 1, amount: 250 }],
      },
    ],
    payments: [
      { number: '', amount: 300 },
      { number: 'P1', isReversed: true },
      { number: 'P2', amount: 400, credited: 0, stampDutyAmount: 0 },
      { number: 'P3', amount: 900, credited: 200, stampDutyAmount: 9 },
    ],
  });
  expect(await loadCaseDocumentsForPrint(container, 'none')).toBeUndefined();

  // Sample repairs have no documents.
  await writer.update(cases, id, { isDemo: true });
  // Only isDemo has changed since the load that succeeded, so the flag alone makes the result
  // undefined.
  expect(await loadCaseDocumentsForPrint(container, id)).toBeUndefined();
});

it('prints for a member who sees only their own repairs what they have just taken in', async () => {
  const { db } = testWriter();
  const repair = { tenantId: 'shop', reference: 'ATL-1', status: 'pending' } as const;
  // Only 'own' meets the rule for a repair just taken in: received by the viewer, still pending
  // and in its first cycle. 'begun' fails on the status and 'others' on the receiver.
  await db.batch([
    someRow(cases, { ...repair, id: 'own', receivedBy: 'amel' }),
    someRow(cases, { ...repair, id: 'begun', receivedBy: 'amel', status: 'inspected' }),
    someRow(cases, { ...repair, id: 'others', receivedBy: 'karim' }),
  ]);
  const container = deviceOf(db, 'cases.view_assigned');
  const found = (id: string) => loadCaseDocumentsForPrint(container, id).then((data) => data?.reference);
  // All three repairs share one reference, so the position in the result tells them apart;
  // Promise.all keeps the order of the ids.
  expect(await Promise.all(['own', 'begun', 'others'].map(found))).toEqual(['ATL-1', undefined, undefined]);
});
