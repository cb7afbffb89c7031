/*
 * Declares a device-local store of values by key.
 */
import { string } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * Both columns are strings, so other types must be turned into text first.
 */
export const syncState = localTable('sync_state', {
  since: 3,
  order: 39,
  key: ['key'],
  columns: {
    key: string(),
    value: string(),
  },
});
