/*
 * Checks, one kind of change at a time, that maySettle lets somebody settle a refused change just
 * when their rights would have allowed it in the first place. The changes range from plain
 * operations to those decided by a status or type, by a price, or by money handed back.
 */
import { expect, it } from 'vitest';
import { type Permission, permissions } from '#core/auth/permissions.ts';
import type { JsonObject } from '#core/data/json.ts';
import { maySettle } from './rights-to-settle.ts';

/**
 * The part of a cancellation's meta that makes it need payments.refund as well as cases.cancel.
 */
const refund = { cancel: { payment_handling: 'refund' } };

// Each row gives a name, the change as entity, op, changes and meta, the rights that suffice, and
// rights that do not. The last are held together, so even their sum must fall short. An op or
// entity without an entry of its own falls back to settings.manage.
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
  ['a purchase', ['stock_movements', 'create', { type: 'purchase' }], ['parts.manage'], ['stock.adjust']],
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
  (_, [entity, op, changes = {}, meta = null], enough, tooLittle) => {
    // Changes and meta that a row leaves out become an empty object and null.
    const change = { entity, op, changes, meta };
    // The full list of permissions comes first, as somebody with every right may settle anything
    // listed here.
    expect([permissions, enough, tooLittle].map((rights) => maySettle(new Set(rights), change))).toEqual([
      true,
      true,
      false,
    ]);
  },
);
