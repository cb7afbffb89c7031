/*
 * Checks which cost and seller columns reach a technician, with and without an extra right. One
 * made-up row per synced table goes through `rowForMember`, and the columns that come back filled
 * are listed as `table.column`.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import { syncedTables } from '#core/db/schema.ts';
import type { Member } from '../accounts/member.ts';
import { rowForMember } from './visible-rows.ts';

const technician: Member = {
  tenantId: 'shop',
  userId: 'karim',
  deviceId: 'bench',
  isOwner: false,
  permissions: new Set(['cases.view_all']),
  permissionsVersion: 1,
  branchIds: [],
};

/** The columns with such names that a technician gets if they also have these rights. */
const told = (kind: RegExp, ...rights: Permission[]) =>
  syncedTables.flatMap((table) => {
    // Any truthy number would do: hidden columns come back as null or 0, so the filter below drops
    // them.
    const row = Object.fromEntries(Object.keys(table.columns).map((field) => [field, 7]));
    const member = { ...technician, permissions: new Set([...technician.permissions, ...rights]) };
    const sent = rowForMember(member, table, row as never);
    return Object.keys(sent).flatMap((name) =>
      kind.test(name) && sent[name] ? [`${table.name}.${name}`] : [],
    );
  });

it('tells what things cost only to members who may see buying prices', () => {
  const costs = /cost|margin|buy_price|purchase_price/;
  // Shows that the column is sent at all, without which its absence from the exact list below
  // would prove nothing.
  expect(told(costs, 'parts.view_buy_price')).toContain('parts.buy_price');
  // These columns are costs, too, but not buying prices.
  expect(told(costs)).toEqual(['case_items.external_cost', 'messages.cost']);
});

it('tells who sold the shop a device only to members who manage those', () => {
  expect(told(/seller/, 'used_devices.manage')).toContain('used_devices.seller_id_number');
  expect(told(/seller/)).toEqual(['used_devices.seller_data_purged_at']);
});
