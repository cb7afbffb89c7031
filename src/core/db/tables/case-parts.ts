/*
 * Declares the synced lines for parts put on a case item, with prices held on the line itself
 * beside an optional link to a part.
 */
import { casePartStates } from '#core/codes/parts.ts';
import { boolean, code, integer, money, nullable, shownTo, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * The permission that guards buyPrice also stands in sync.permissions. buyPrice falls back to 0,
 * while sellPrice and lineTotal have no default and must be given. partId may be null, in which
 * case name is what identifies the part.
 */
export const caseParts = syncedTable('case_parts', {
  sync: {
    order: 20,
    operations: ['create', 'update', 'delete'],
    offline: ['create', 'update', 'delete'],
    scope: { via: 'caseId', parent: 'cases' },
    policy: 'createDelete',
    permissions: ['parts.view_buy_price'],
  },
  columns: {
    caseId: uuid(),
    caseItemId: uuid(),
    cycle: integer({ default: 1 }),
    partId: nullable(uuid()),
    name: string(),
    sku: nullable(string()),
    qty: integer({ default: 1 }),
    buyPrice: shownTo(['parts.view_buy_price'], money({ default: 0 }), { since: 15 }),
    sellPrice: money(),
    lineTotal: money(),
    priceOverridden: boolean({ default: false }),
    warrantyFree: boolean({ default: false }),
    state: code(casePartStates, { default: 'used' }),
    supplierId: nullable(uuid()),
    usedAt: nullable(timestamp()),
    returnedAt: nullable(timestamp()),
  },
  indexes: [['caseId'], ['partId']],
});
