/*
 * Fills a test database with seven payments around one day and checks the list, the filters and
 * the totals against them. The list and the totals take their conditions from `filteredBy`, so the
 * same rows serve for both.
 */
import { expect, it } from 'vitest';
import type { PartialRow } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { periodBounds, periodOf } from '#core/time/period.ts';
import { listPayments } from './list-payments.ts';
import { everyPayment, filteredBy, type PaymentFilter, readPaymentTotals } from './payments-of-days.ts';

const now = Date.parse('2026-03-01T20:00Z');
const days = { tenantId: 'shop', ...periodBounds(periodOf('today', now)) };

it('lists the payments of some days, and adds up the money among them', async () => {
  const db = testDatabase();
  const paid = { receivedAt: now, type: 'partial', method: 'cash' } as const;
  const moved: (PartialRow<typeof payments> & { id: string; amount: number })[] = [
    { id: 'a', amount: 5000, caseId: 'c' },
    { id: 'b', amount: 3000, method: 'card_tpe', customerId: 'amel' },
    { id: 'c', amount: -1000, type: 'refund' },
    { id: 'd', amount: 700, method: 'customer_credit' },
    { id: 'e', amount: 900, method: null, type: 'write_off', reference: 'CHQ 7' },
    // 23:59 in the shop is still today, midnight is not.
    { id: 'f', amount: 100, receivedAt: days.end - 1 },
    { id: 'g', amount: 100, receivedAt: days.end },
  ];
  // The shared values come first, so a payment changes only what it names: `c` is a cash refund,
  // and `e` has no method at all.
  await db.batch([
    someRow(customers, { id: 'amel', name: 'Amélie' }),
    someRow(cases, { id: 'c', reference: 'MNT-000012', customerId: 'amel' }),
    ...moved.map((payment) => someRow(payments, { ...paid, number: `PAY-${payment.id}`, ...payment })),
  ]);
  // The ids are joined in the order of the list, so each expectation checks the order as well as
  // the choice.
  const found = async (change: Partial<PaymentFilter>) => {
    const listed = await listPayments(db, filteredBy(days, { ...everyPayment, ...change }));
    return listed.map(({ id }) => id).join('');
  };
  // `f` was received last. The others share one time and follow by id, from the last to the first.
  expect(await found({})).toBe('fedcba');
  // Spaces, invisible direction marks and small letters do not get in the way of a number.
  expect(await found({ search: ` ${isolate('mnt-000012')}` })).toBe('a');
  // `a` is for a repair of the same customer but is not found: the name is looked up through the
  // customer of the payment itself.
  expect(await found({ search: 'amelie' })).toBe('b');
  expect(await found({ search: 'chq' })).toBe('e');
  expect(await found({ methods: new Set(['cash']), types: new Set(['partial']) })).toBe('fa');
  // Collected is 5000 + 3000 - 1000 + 100 = 7100. The spent credit `d` and the write-off `e` add
  // to the count alone. Cash is 5000 - 1000 + 100 = 4100.
  expect(await readPaymentTotals(db, filteredBy(days, everyPayment))).toEqual({
    count: 6,
    collected: 7100,
    refunds: -1000,
    byMethod: [
      { method: 'cash', amount: 4100 },
      { method: 'card_tpe', amount: 3000 },
    ],
  });
});
