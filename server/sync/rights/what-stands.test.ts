/*
 * Checks that rows which are settled stay as they are, even for a member whose role lets them do
 * much else. Each test opens its own shop, writes the settled rows directly through stock, and
 * then sends changes and deletions through pushOperations as one member. The answers are compared
 * as a list of codes, so each refusal has to come for its own reason. The refused operations leave
 * the rows alone, which lets several of them aim at the same row in turn.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { DAY } from '#core/time/durations.ts';
import { type DefaultRoleName, defaultRoles } from '../../accounts/new-shop/default-roles.ts';
import { openCounter } from '../../testing/open-counter.ts';
import { pushOperations } from '../push.ts';

const currency = 'DZD';

/** A shop with a function that writes any row, which the app would not allow. */
async function openShop(role: DefaultRoleName) {
  const { server, stock, now } = await openCounter();
  const permissions = new Set(defaultRoles[role].permissions);
  const account = { tenantId: 'shop', userId: role, deviceId: role, branchIds: [] };
  const member = { ...account, permissions, isOwner: false, permissionsVersion: 1 };
  // Sends one operation by itself and returns the code of a refusal, or the status if there is no
  // code. A change that wrongly got through would therefore show up as a status among the expected
  // codes.
  const send = async (table: SyncedTable, entity_id: string, changes: WireRow, op = 'update') => {
    const made = { op_id: newId(), client_ts: new Date(server.now()).toISOString(), base_version: null };
    const by = { device_id: role, user_id: role, meta: null, group_id: null };
    const operation = { ...made, ...by, entity: table.name, entity_id, op, changes };
    const [answer] = await pushOperations(server, member, [operation]);
    return answer?.code ?? answer?.status;
  };
  return { now, stock, send };
}

it('leaves what a closed register has counted, and what was paid another day, as it is', async () => {
  const { now, stock, send } = await openShop('admin');
  const at = now();
  // The two payments differ in what holds them. The first was received now but belongs to the
  // closed register; the second belongs to no register but is a day old. So each can be refused
  // for one reason only, and the codes tell them apart.
  const [sessionId, expenseId, paidToday, paidBefore] = await stock(async (shop) => {
    const opened = { number: 'Z-1', openedBy: 'admin', openedAt: at, currency };
    const closed = { status: 'closed', closedAt: at, countedCash: 0 } as const;
    const cashSessionId = await shop.create(cashSessions, { ...opened, ...closed });
    const spent = { category: 'other', amount: 100, currency, spentAt: at, cashSessionId } as const;
    const paid = { amount: 100, currency, method: 'cash', type: 'partial' } as const;
    return [
      cashSessionId,
      await shop.create(expenses, spent),
      await shop.create(payments, { ...paid, number: 'PAY-1', receivedAt: at, cashSessionId }),
      await shop.create(payments, { ...paid, number: 'PAY-2', receivedAt: at - DAY }),
    ] as const;
  });
  expect([
    await send(cashSessions, sessionId, { counted_cash: 900 }),
    await send(expenses, expenseId, { amount: 900 }),
    await send(expenses, expenseId, {}, 'delete'),
    await send(payments, paidToday, {}, 'delete'),
    await send(payments, paidBefore, {}, 'delete'),
  ]).toEqual([
    'cash_session_closed',
    'expense_locked',
    'expense_locked',
    'cash_session_closed',
    'delete_window_passed',
  ]);
});

// The device is accepted at 500,000 in a repair that is in progress. Four attempts follow, each
// stopped by a different rule: taking the decision back, clearing the agreed price, writing a
// field that devices may not write, and deleting the device.
it('leaves a device, and what its customer has agreed to pay, with its repair', async () => {
  const { stock, send } = await openShop('technician');
  const deviceId = await stock(async (shop) => {
    const customerId = await shop.create(customers, { name: 'Amel' });
    const intake = { reference: 'ATL-1', trackingToken: 't', receivedAt: 1, statusChangedAt: 1, currency };
    const caseId = await shop.create(cases, { ...intake, customerId, status: 'in_progress' });
    const broken = { itemIndex: 1, labelCode: 'l', reportedProblem: 'Écran', caseCycleId: caseId };
    return shop.create(caseItems, { ...broken, caseId, decision: 'accepted', agreedPrice: 500_000 });
  });
  expect([
    await send(caseItems, deviceId, { decision: 'pending' }),
    await send(caseItems, deviceId, { agreed_price: null }),
    await send(caseItems, deviceId, { cycle: 7 }),
    await send(caseItems, deviceId, {}, 'delete'),
  ]).toEqual(['permission_denied', 'item_decision_locked', 'sync_field_not_writable', 'items_locked']);
});
