/*
 * Checks when `caseSubject` marks a document as a duplicate. A repair counts prints by kind of
 * document, and `prints` counts them by paper; the cases here are those where the two disagree.
 * The first test passes made-up data and counters, while the others write rows to a test database
 * and go through `loadPrintedCase`, so they cover its counting of deleted payments and its choice
 * of papers too.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { someRow } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { deviceOf } from '#documents/testing/device-of.ts';
import { deposit, repair } from '#documents/testing/some-repair.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import { caseSubject } from './case-subject.ts';
import { loadPrintedCase } from './printed-case.ts';

// With the deposit alone there is one receipt, so the count by kind, 1, applies and makes it a
// duplicate. The reversed payment makes two, so the count of the paper itself applies, which is 0.
it.each([
  { takenBack: [], isDuplicate: true },
  // The receipt that was printed is for the payment with the wrong amount.
  { takenBack: [{ ...deposit, id: 'wrong', isReversed: true }], isDuplicate: false },
])('marks a receipt after $takenBack.length corrections', ({ takenBack, isDuplicate }) => {
  // The logger reports one printed receipt for the repair, and `prints` below none for this very
  // payment.
  const container = new Container([override(printLoggerProvider, () => ({ countOf: () => 1 }) as never)]);
  const prints = { count: () => 0, add: async () => {} };
  const data = { ...repair, prints, payments: [...takenBack, deposit], deletedPayments: 0 };
  const subject = caseSubject(container, data, 'payment_receipt');
  expect(subject.isDuplicate).toBe(isDuplicate);
});

it('marks no receipt as a copy of that for a deleted payment', async () => {
  const { db } = testWriter();
  await db.run(someRow(cases, { id: 'c', printCounts: '{"payment_receipt":1}' }));
  const payment = { caseId: 'c', amount: 5000, type: 'deposit' } as const;
  // A deleted payment is not among the payments of the repair, but still counts in
  // `deletedPayments`: 1 + 1 > 1, so the receipt is looked up by its own id, which has no prints.
  await db.run(someRow(payments, { id: 'wrong', ...payment, deletedAt: 2 }));
  await db.run(someRow(payments, { id: 'right', ...payment }));
  const device = deviceOf(db);
  const data = (await loadPrintedCase(device, 'c'))!;
  expect(caseSubject(device, data, 'payment_receipt').isDuplicate).toBe(false);
});

// Prints four times, twice before the invoice has a number and twice after. Handing out the
// unnumbered paper counts it under the reference of the visit. Once the number exists, the invoice
// is counted under that instead and starts again at 0.
it('marks no invoice as a copy of the pro forma that the customer left with, but its own second print', async () => {
  const { db } = testWriter();
  await db.run(someRow(cases, { id: 'c', tenantId: 'shop', billedTotal: 5000, closedAt: 2 }));
  const device = deviceOf(db);
  const settings = resolveDocumentPrintSettings({}, 'invoice');
  const how = { settings, channel: 'device_print', printer: undefined, tellsSecrets: false } as const;
  // The repair is loaded anew each time, as the counts are read on loading. `isDuplicate` is fixed
  // when the subject is made, so it still tells the state before this print was recorded.
  async function print(): Promise<boolean | undefined> {
    const invoice = caseSubject(device, (await loadPrintedCase(device, 'c'))!, 'invoice');
    await invoice.handedOut?.(how);
    return invoice.isDuplicate;
  }
  // The awaits run in order, so the second print sees the count left by the first.
  expect([await print(), await print()]).toEqual([false, true]);
  await db.run(sql`UPDATE ${cases} SET invoice_number = 'FAC-000009'`);
  expect([await print(), await print()]).toEqual([false, true]);
});

// Two billed visits share one count by kind, which is already 1. The current visit has no prints
// of its own paper, so it is no duplicate.
it('marks no pro forma as a copy of the invoice for the last visit', async () => {
  const { db } = testWriter();
  const repair = { id: 'c', currentCycle: 2, billedTotal: 8000, invoiceNumber: 'FAC-000009' };
  await db.run(someRow(cases, { ...repair, printCounts: '{"invoice":1}' }));
  await db.run(someRow(caseCycles, { id: '1', caseId: 'c', number: 1, closedAt: 2, billedTotal: 5000 }));
  await db.run(someRow(caseCycles, { id: '2', caseId: 'c', number: 2, openedAt: 3 }));
  const device = deviceOf(db);
  const data = (await loadPrintedCase(device, 'c'))!;
  expect(caseSubject(device, data, 'invoice').isDuplicate).toBe(false);
  // Asked for by number, the first visit is not the last one, so it counts as handed out:
  // `Math.max(1, 0)` makes it a duplicate although this device has no print of it.
  expect(caseSubject(device, data, 'invoice', { cycle: 1 }).isDuplicate).toBe(true);
});
