/*
 * Declares the log of stock changes per part, which can be added to offline but neither edited nor
 * deleted. A movement can name what it came from, such as a case part, a purchase order line or an
 * inventory count.
 */
import { stockAdjustmentReasons, stockMovementTypes } from '#core/codes/parts.ts';
import { boolean, code, integer, money, nullable, shownTo, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * unitCost is a nullable amount inside shownTo, so it can be missing even for a user who has the
 * permission. qtyAfter may be null as well and needs a check before it is read as the stock level.
 */
export const stockMovements = syncedTable('stock_movements', {
  sync: {
    order: 21,
    operations: ['create'],
    offline: ['create'],
    scope: 'own',
    policy: 'appendOnly',
    permissions: ['parts.view_buy_price'],
  },
  columns: {
    partId: uuid(),
    type: code(stockMovementTypes),
    qty: integer(),
    unitCost: shownTo(['parts.view_buy_price'], nullable(money({ default: 0 }))),
    casePartId: nullable(uuid()),
    caseId: nullable(uuid()),
    purchaseOrderLineId: nullable(uuid()),
    supplierId: nullable(uuid()),
    reason: nullable(code(stockAdjustmentReasons)),
    note: nullable(string()),
    documentRef: nullable(string()),
    batchId: nullable(uuid()),
    transferPairId: nullable(uuid()),
    qtyAfter: nullable(integer()),
    wentNegative: boolean({ default: false }),
    userId: nullable(uuid()),
    occurredAt: timestamp(),
    inventoryCountId: nullable(uuid({ since: 9 })),
  },
  indexes: [['partId']],
});
