/*
 * Declares the device-local links between a queued operation and its parent operations.
 */
import { uuid } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * The pair is the key, so an operation can have several parents. The index answers the reverse
 * question: which operations name a given parent.
 */
export const outboxOpParents = localTable('outbox_op_parents', {
  since: 10,
  order: 43,
  key: ['opId', 'parentOpId'],
  columns: {
    opId: uuid(),
    parentOpId: uuid(),
  },
  indexes: [{ columns: ['parentOpId'], name: 'outbox_op_parents_parent_idx' }],
});
