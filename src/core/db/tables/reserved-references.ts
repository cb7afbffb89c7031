/*
 * Declares the number ranges reserved for this device, with the position reached in each.
 */
import { integer, nullable, string, timestamp, uuid } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * nextValue has no default, so it must be set along with the range. The index lists the ranges of
 * one sequenceKey by their start.
 */
export const reservedReferences = localTable('reserved_references', {
  since: 4,
  order: 40,
  key: ['reservationId'],
  columns: {
    reservationId: uuid(),
    sequenceKey: string(),
    prefix: string(),
    padding: integer(),
    rangeStart: integer(),
    rangeEnd: integer(),
    nextValue: integer(),
    reportedUpTo: nullable(integer()),
    deviceCode: string(),
    reservedAt: timestamp(),
  },
  indexes: [{ columns: ['sequenceKey', 'rangeStart'], name: 'reserved_references_sequence_idx' }],
});
