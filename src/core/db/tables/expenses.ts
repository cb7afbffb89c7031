/*
 * Declares the synced expenses of a shop, paid in cash unless another method is given. An expense
 * can point to the cash session, supplier, purchase order or case it concerns, and each of these
 * links may be null.
 */
import { expenseCategories, paymentMethods } from '#core/codes/payments.ts';
import { code, currency, money, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * Voiding is recorded in voidedAt and voidReason, apart from the delete operation, so a voided
 * expense is still a row and a query for totals has to look at voidedAt.
 */
export const expenses = syncedTable('expenses', {
  since: 5,
  sync: {
    order: 30,
    operations: ['create', 'update', 'delete'],
    offline: ['create', 'update', 'delete'],
    scope: 'own',
    policy: 'fieldLww',
    // Whoever counts the cash drawer must see what was paid from it, and whoever corrects expenses must see those.
    readPermissions: ['payments.view', 'cash.manage', 'expenses.manage'],
  },
  columns: {
    category: code(expenseCategories),
    amount: money(),
    currency: currency(),
    method: code(paymentMethods, { default: 'cash' }),
    spentAt: timestamp(),
    userId: nullable(uuid()),
    cashSessionId: nullable(uuid()),
    supplierId: nullable(uuid()),
    purchaseOrderId: nullable(uuid()),
    caseId: nullable(uuid()),
    reference: nullable(string()),
    note: nullable(string()),
    receiptAttachmentId: nullable(uuid()),
    voidedAt: nullable(timestamp()),
    voidReason: nullable(string()),
  },
  indexes: [['spentAt'], ['cashSessionId']],
});
