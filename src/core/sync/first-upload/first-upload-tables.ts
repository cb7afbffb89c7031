import { syncedTables } from '#core/db/schema.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';

/** What a device that worked alone has to upload: all that devices write, and the history of its repairs. */
export const firstUploadTables: readonly SyncedTable[] = syncedTables.filter(
  (table) => table.sync.operations.length > 0 || table === caseStatusHistory,
);
