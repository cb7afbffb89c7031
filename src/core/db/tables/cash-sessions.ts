/*
 * Declares the synced cash drawer sessions: a device supplies the opening float and the count, and
 * the server works out the totals and the difference. Sessions can be opened and updated offline,
 * but not deleted.
 */
import { code, currency, integer, json, money, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * Fields marked serverComputed, among them number, expectedCash and difference, depart from the
 * table's fieldLww, so a device must not treat its own value there as final. status follows
 * stateMachine instead and starts at open. countedCash has no default, so a missing count stays
 * distinct from a count of 0.
 */
export const cashSessions = syncedTable('cash_sessions', {
  since: 5,
  sync: {
    order: 25,
    operations: ['create', 'update'],
    offline: ['create', 'update'],
    scope: 'own',
    policy: 'fieldLww',
    permissions: ['cash.manage'],
  },
  columns: {
    number: string({ policy: 'serverComputed' }),
    numberSeq: nullable(integer({ policy: 'serverComputed' })),
    status: code(['open', 'closed'], { default: 'open', policy: 'stateMachine' }),
    deviceId: nullable(uuid()),
    openedBy: uuid(),
    openedAt: timestamp(),
    currency: currency(),
    openingFloat: nullable(money({ default: 0 })),
    closedBy: nullable(uuid()),
    closedAt: nullable(timestamp()),
    cashInTotal: nullable(money({ default: 0, policy: 'serverComputed' })),
    cashOutTotal: nullable(money({ default: 0, policy: 'serverComputed' })),
    expectedCash: nullable(money({ default: 0, policy: 'serverComputed' })),
    countedCash: nullable(money()),
    difference: nullable(money({ policy: 'serverComputed' })),
    denominations: nullable(json()),
    totalsByMethod: nullable(json({ policy: 'serverComputed' })),
    stampDutyTotal: nullable(money({ default: 0, policy: 'serverComputed' })),
    note: nullable(string()),
  },
  indexes: [['status'], ['openedAt']],
});
