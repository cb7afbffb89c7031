/*
 * Checks the expense rules twice: the locks as plain functions on made-up expenses, then
 * recording, changing, voiding and totalling against a test database. The second test is one story
 * whose steps build on each other, so their order matters.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { DAY } from '#core/time/durations.ts';
import { periodBounds, periodOf } from '#core/time/period.ts';
import { defaultZone } from '#core/time/zone.ts';
import { openRegister } from '../sessions/run-register.ts';
import { editLock, voidLock } from './expense-locks.ts';
import { filteredBy, readExpenseTotals } from './expenses-of-days.ts';
import { type Expense, listExpenses } from './list-expenses.ts';
import { changeExpense, ExpenseLocked, recordExpense, voidExpense } from './record-expense.ts';

const now = Date.parse('2026-03-02T08:00Z');
const yesterday = now - DAY;

/**
 * Marks an expense as paid from a session that is still open. Rows of the table override the
 * status where needed.
 */
const inDrawer = { cashSessionId: 's', sessionStatus: 'open' };

// Each row gives a name, what differs from a cash expense of today, the expected edit lock and the
// expected void lock. Only the card expense of yesterday has the two differ: it can be voided but
// not edited.
it.each<[string, Partial<Expense>, string | undefined, string | undefined]>([
  ['of today by card', { method: 'card_tpe' }, undefined, undefined],
  ['of yesterday by card', { method: 'card_tpe', createdAt: yesterday }, 'earlierDay', undefined],
  ['of yesterday in cash, from no drawer', { createdAt: yesterday }, undefined, undefined],
  ['of yesterday from a drawer not counted yet', { ...inDrawer, createdAt: yesterday }, undefined, undefined],
  [
    'from a drawer that was counted',
    { ...inDrawer, sessionStatus: 'closed' },
    'sessionClosed',
    'sessionClosed',
  ],
  ['from a drawer that is not here', { ...inDrawer, sessionStatus: null }, undefined, undefined],
  ['for a bought device', { category: 'used_device_purchase' }, 'buyback', 'buyback'],
  ['that was voided', { voidedAt: 1, ...inDrawer, sessionStatus: 'closed' }, 'voided', 'voided'],
])('knows whether an expense can be changed or voided: one %s', (_, expense, edit, void_) => {
  const today = { category: 'other', method: 'cash', createdAt: now, voidedAt: null } as const;
  // The row's own values come last, so they win over the defaults.
  const one = { ...today, cashSessionId: null, sessionStatus: null, ...expense };
  expect([editLock(one, now, defaultZone), voidLock(one)]).toEqual([edit, void_]);
});

it('takes cash from the open drawer, puts it back for a card, and leaves voided expenses out of the sum', async () => {
  // Only `Date` is faked. Real timers keep running, so asynchronous work that waits on them cannot
  // hang.
  vi.useFakeTimers({ toFake: ['Date'], now });
  onTestFinished(() => void vi.useRealTimers());
  const { db, writer } = testWriter({ branchId: 'alger' });
  const coffee = newId(now);
  const taxi = newId(now);
  const spend = (id: string, amount: number) => {
    // The spaces around the note are there to show that it is trimmed when recorded.
    const cost = { id, amount, category: 'other', method: 'cash', currency: 'DZD', note: ' Café ' } as const;
    return writer.transaction((tx) => recordExpense(tx, cost));
  };
  const change = (changes: object) =>
    writer.transaction((tx) => changeExpense(tx, coffee, changes, defaultZone));
  const read = async () => (await listExpenses(db, sql`e.id = ${coffee}`))[0];

  // No register is open yet, so this cash expense belongs to no session.
  await spend(coffee, 15_000);
  expect(await read()).toMatchObject({ cashSessionId: null, note: 'Café' });
  const sessionId = await writer.transaction((tx) => openRegister(tx, { openingFloat: 0, currency: 'DZD' }));
  await change({ method: 'card_tpe' });
  // Going back to cash looks for the open session, so the expense joins one that was opened after
  // it was recorded.
  await change({ method: 'cash', amount: 12_000 });
  expect(await read()).toMatchObject({ cashSessionId: sessionId, amount: 12_000 });
  // Leaving cash clears the session again.
  await change({ method: 'cheque' });
  expect(await read()).toMatchObject({ cashSessionId: null });

  await spend(taxi, 50_000);
  const voidTaxi = () => writer.transaction((tx) => voidExpense(tx, { id: taxi, reason: 'Doublon' }));
  await voidTaxi();
  // The first voiding set `voidedAt`, so `voidLock` now answers `voided` and the second is
  // refused.
  await expect(voidTaxi()).rejects.toThrow(ExpenseLocked);
  const days = { tenantId: 'shop', ...periodBounds(periodOf('today', now)) };
  // Shows voided expenses, so the taxi is in the count of 2, while its 50,000 stays out of the
  // amount.
  const everyExpense = { search: '', category: undefined, showsVoided: true };
  const listed = filteredBy(days, everyExpense);
  expect(await readExpenseTotals(db, listed)).toEqual({
    count: 2,
    amount: 12_000,
    byCategory: [{ category: 'other', amount: 12_000 }],
  });
  // Both expenses were recorded in the branch `alger`. Nothing matches for `oran`, and the totals
  // are zeros instead of missing values.
  const elsewhere = filteredBy({ ...days, branchIds: ['oran'] }, everyExpense);
  expect(await readExpenseTotals(db, elsewhere)).toMatchObject({ count: 0, amount: 0 });
});
