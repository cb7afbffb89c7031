/*
 * Declares the successive price proposals for a case item, each with its own version number and
 * decision.
 */
import { quoteReasons } from '#core/codes/cases.ts';
import { code, integer, money, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * version has no default, so whoever creates a proposal must number it, while cycle starts at 1.
 * There is no delete operation, and a replaced proposal can be marked superseded. previousAmount
 * may be null, as a first proposal has nothing before it.
 */
export const quoteVersions = syncedTable('quote_versions', {
  sync: {
    order: 19,
    operations: ['create', 'update'],
    offline: [],
    scope: { via: 'caseId', parent: 'cases' },
    policy: 'appendOnly',
  },
  columns: {
    caseId: uuid(),
    caseItemId: uuid(),
    cycle: integer({ default: 1 }),
    version: integer(),
    amount: money(),
    previousAmount: nullable(money()),
    laborPrice: nullable(money()),
    partsTotal: nullable(money()),
    reason: code(quoteReasons, {
      default: 'initial',
    }),
    note: nullable(string()),
    status: code(['proposed', 'accepted', 'refused', 'superseded'], { default: 'proposed' }),
    decidedAt: nullable(timestamp()),
    caseContactId: nullable(uuid()),
    decidedVia: nullable(string()),
  },
  indexes: [['caseItemId']],
});
