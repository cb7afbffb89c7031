/*
 * Tries one refused action at a time against three sets of permissions: all of them, just enough,
 * and some that come close but do not suffice. Each action goes through the same rules as a fresh
 * write, and then through the check that the member can see the record. Actions that no rule or
 * table covers fall to whoever manages the settings.
 */
import { expect, it } from 'vitest';
import { type Permission, permissions } from '#core/auth/permissions.ts';
import type { JsonObject } from '#core/data/json.ts';
import { testDatabase } from '#core/db/test-database.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { maySettle, type RefusedChange } from './may-settle.ts';

/**
 * Sees every repair, so that the outcome depends on the permissions and not on sight.
 */
const viewer = { tenantId: 'shop', userId: 'amel', seesRepairs: 'all' } as Viewer;

/**
 * Without this part of the meta, a cancellation needs no right to refunds.
 */
const refund = { cancel: { payment_handling: 'refund' } };

// A change is written as entity, operation, changes by column name, and meta. Where two
// permissions are enough, the set that falls short usually holds one of them, which shows that
// both are needed.
it.each<
  [string, change: [string, string, JsonObject?, JsonObject?], enough: Permission[], tooLittle: Permission[]]
>([
  ['an intake', ['cases', 'create'], ['cases.create'], ['cases.edit']],
  ['a move', ['cases', 'transition', { status: 'completed' }], ['cases.change_status'], ['cases.edit']],
  [
    'a cancellation',
    ['cases', 'transition', { status: 'cancelled' }],
    ['cases.cancel'],
    ['cases.edit', 'cases.change_status'],
  ],
  [
    'a cancellation that gave cash back',
    ['cases', 'transition', { status: 'cancelled' }, refund],
    ['cases.cancel', 'payments.refund'],
    ['cases.cancel'],
  ],
  [
    'a reopening',
    ['cases', 'transition', { status: 'pending' }],
    ['cases.reopen'],
    ['cases.create', 'cases.change_status'],
  ],
  ['a deleted repair', ['cases', 'delete'], ['cases.delete'], ['cases.create', 'cases.edit']],
  [
    'another price',
    ['cases', 'update', { extra_fees: 1 }],
    ['cases.edit', 'cases.set_price'],
    ['cases.edit'],
  ],
  ['a payment', ['payments', 'create', { type: 'partial' }], ['payments.create'], ['sales.create']],
  ['a deleted payment', ['payments', 'delete'], ['payments.delete'], ['payments.create']],
  ['a reversed payment', ['payments', 'create', { type: 'reversal' }], ['sales.void'], ['payments.create']],
  ['a voided sale', ['sales', 'update', { status: 'voided' }], ['sales.void'], ['sales.create']],
  [
    'a delivery',
    ['stock_movements', 'create', { type: 'purchase' }],
    ['parts.manage', 'parts.view_buy_price'],
    ['parts.manage'],
  ],
  [
    'a sale with a discount',
    ['sales', 'create', { discount_amount: 100 }],
    ['sales.create', 'discounts.apply'],
    ['sales.create'],
  ],
  [
    'a counted stock',
    ['stock_movements', 'create', { type: 'adjustment' }],
    ['stock.adjust'],
    ['parts.manage'],
  ],
  [
    'what only an older version did',
    ['sales', 'delete'],
    ['settings.manage'],
    ['sales.create', 'sales.void'],
  ],
  ['what no table holds', ['audit_events', 'create'], ['settings.manage'], ['cases.edit']],
])(
  'leaves %s to those who could have done it',
  async (_, [entity, op, changes = {}, meta = null], enough, tooLittle) => {
    // With nothing known of the server's row, each accepted value of an update counts as new,
    // while a create is still compared with the column defaults.
    const change = { entity, entity_id: 'row', op, changes, meta, stored: undefined } as const;
    const settles = (rights: readonly Permission[]) => {
      const held = { userIds: ['amel'], may: (right: Permission) => rights.includes(right) };
      // No limit on discounts or statuses, so the discount of 100 fails only for want of its
      // permission.
      const member = { ...held, highestDiscount: undefined, statusTargets: undefined };
      return maySettle(testDatabase(), { viewer, member }, [change as RefusedChange]);
    };
    expect(await Promise.all([permissions, enough, tooLittle].map(settles))).toEqual([true, true, false]);
  },
);
