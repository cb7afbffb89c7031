import { json, money, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable } from '#core/db/table.ts';

export const shops = localTable('server_shops', {
  order: 100,
  key: ['id'],
  columns: {
    id: uuid(),
    name: string(),
    slug: string(),
    currency: string({ default: 'DZD' }),
    locale: string({ default: 'fr' }),
    timezone: string({ default: 'Africa/Algiers' }),
    address: nullable(string()),
    /** The registration numbers at the top of its documents: `[{ label, value }]`. */
    legal: json({ default: '[]' }),
    /** The completed steps of the set-up: `completed` or `skipped` by step. */
    setupSteps: json({ default: '{}' }),
    setupCompletedAt: nullable(timestamp()),
    /** When the owner deleted the shop. After that only owners can sign in, to download its data. */
    closedAt: nullable(timestamp()),
  },
});

/** The shop's journal of who looked at protected data. */
export const auditEvents = localTable('server_audit_events', {
  order: 117,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    action: string(),
    subjectType: string(),
    subjectId: uuid(),
    occurredAt: timestamp(),
  },
});

/** The printed documents of repairs, for their histories. */
export const prints = localTable('server_prints', {
  order: 116,
  key: ['id'],
  columns: {
    id: uuid(),
    caseId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    document: string(),
    printedAt: timestamp(),
  },
});

/**
 * The prices that parts and used devices had before: a device without a connection still sells at those. 0 stands for no fixed
 * price. Written by triggers.
 */
export const formerPrices = localTable('server_former_prices', {
  order: 127,
  key: ['rowId', 'until'],
  columns: {
    rowId: uuid(),
    sellPrice: money(),
    sellPriceSemiWholesale: nullable(money()),
    sellPriceWholesale: nullable(money()),
    until: timestamp(),
  },
});

/** What somebody had typed as the cost of a part, until a delivery replaced it. It counts again if that is taken back. */
export const typedCosts = localTable('server_typed_costs', {
  order: 129,
  key: ['partId'],
  columns: {
    partId: uuid(),
    tenantId: uuid(),
    buyPrice: nullable(money()),
    until: timestamp({ default: 0 }),
  },
});
