/*
 * Declares how payments are allocated to cases, as rows that are added and not edited.
 */
import { code, money, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * With create as the sole operation, a correction takes another row, such as one of kind reversal.
 */
export const paymentAllocations = syncedTable('payment_allocations', {
  sync: {
    order: 29,
    operations: ['create'],
    offline: [],
    scope: { via: 'paymentId', parent: 'payments' },
    policy: 'appendOnly',
  },
  columns: {
    paymentId: uuid(),
    caseId: uuid(),
    amount: money(),
    kind: code(['payment', 'release_to_credit', 'credit_applied', 'reversal'], { default: 'payment' }),
  },
  indexes: [['paymentId'], ['caseId']],
});
