import { expect, it } from 'vitest';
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

it('tells what things cost only to members who may see buying prices', () => {
  const told = (member: Member) =>
    syncedTables.flatMap((table) => {
      const row = Object.fromEntries(Object.keys(table.columns).map((field) => [field, 7]));
      const sent = rowForMember(member, table, row as never);
      return Object.keys(sent).flatMap((name) =>
        /cost|margin|buy_price|purchase_price/.test(name) && sent[name] ? [`${table.name}.${name}`] : [],
      );
    });
  expect(told({ ...technician, permissions: new Set(['parts.view_buy_price']) })).toContain(
    'parts.buy_price',
  );
  // Work done elsewhere and messages have a cost, but no buying price.
  expect(told(technician)).toEqual(['case_items.external_cost', 'messages.cost']);
});
