/*
 * Checks which refused actions listActionsToSettle offers to different members. The same seven
 * operations, most of them by amel, go into the outbox and are marked as rejected; then each case
 * asks as another viewer with other rights. The entity ids, joined in the order of the outbox,
 * show what was offered.
 */
import { expect, it } from 'vitest';
import { type Permission, permissions } from '#core/auth/permissions.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { enqueue, type NewOperation } from '../outbox.ts';
import { listActionsToSettle } from './actions-to-settle.ts';

/**
 * A viewer without limits. Each case lays its own values over this, so it names only what differs.
 */
const everything = { tenantId: 'shop', seesRepairs: 'all', seesCosts: true, seesSellers: true } as const;

// Authors get their own actions even without rights: amel gets six of the seven, and lyes gets
// `noted`. Others need the rights and the reach: nora may manage expenses, but `spent` belongs to
// alger and she works in oran.
it.each<[string, Partial<Viewer>, readonly Permission[], string]>([
  ['the owner', { userId: 'owner' }, permissions, 'moved renamed took-in spent sold paid noted'],
  [
    'their author, whatever they may do',
    { userId: 'amel', seesRepairs: 'none' },
    [],
    'moved renamed took-in spent sold paid',
  ],
  [
    'who has the repair',
    { userId: 'karim', seesRepairs: 'own' },
    ['cases.edit', 'cases.view_assigned'],
    'moved',
  ],
  ['who sees no repairs of others', { userId: 'lyes', seesRepairs: 'own' }, ['cases.edit'], 'noted'],
  [
    'another branch',
    { userId: 'nora', branchIds: ['oran'] },
    ['cases.create', 'cases.view_all', 'expenses.manage'],
    'took-in noted',
  ],
  ['who sells', { userId: 'lina' }, ['sales.create', 'payments.create'], 'sold paid'],
  ['who could do but half of it', { userId: 'lina' }, ['sales.create'], ''],
  ['who may only look', { userId: 'sami' }, ['cases.view_all', 'customers.view'], ''],
])('offers to %s what they may settle', async (_, who, rights, expected) => {
  const db = testDatabase();
  // The one repair that is still here, in alger and given to karim. That is why `moved`, a note on
  // it, is offered to him but not to lyes.
  await db.run(someRow(cases, { id: 'screen', branchId: 'alger', technicianId: 'karim' }));
  // `sold` and `paid` share a group and so form one action, offered whole or not at all. With
  // `sales.create` but no right to payments, lina gets neither.
  const refused: Partial<NewOperation>[] = [
    { entityId: 'moved', entity: 'case_notes', changes: { case_id: 'screen' } },
    { entityId: 'renamed', entity: 'customers', op: 'update' },
    // The server refused to create the repair, so it is no longer here.
    { entityId: 'took-in', entity: 'cases', changes: { branch_id: 'oran', technician_id: null } },
    { entityId: 'spent', entity: 'expenses', changes: { branch_id: 'alger' } },
    { entityId: 'sold', entity: 'sales', groupId: 'sale' },
    { entityId: 'paid', entity: 'payments', groupId: 'sale', changes: { type: 'partial' } },
    { entityId: 'noted', entity: 'case_notes', changes: { case_id: 'gone' }, userId: 'lyes' },
  ];
  for (const change of refused) {
    // These values come first in the spread below, so an operation's own fields win: `renamed` is
    // an update, and `noted` is by lyes.
    const usual = { op: 'create', changes: {}, userId: 'amel', serverTime: 0, now: 0 } as const;
    await enqueue(db, { ...usual, ...change } as NewOperation);
  }
  // Only operations in a troubled state are listed, so the whole outbox is put into one here,
  // without a server.
  await db.run(sql`UPDATE ${outboxOps} SET state = 'rejected'`);
  const member = { userIds: [], may: (right: Permission) => rights.includes(right) };
  const limits = { highestDiscount: undefined, statusTargets: undefined };
  const viewer = { ...everything, ...who } as Viewer;
  const actions = await listActionsToSettle(db, viewer, { ...member, ...limits });
  expect(
    actions
      .flat()
      .map(({ entityId }) => entityId)
      .join(' '),
  ).toBe(expected);
});
