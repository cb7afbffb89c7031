import { sampleRows } from '#core/db/sample-rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { joined, type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { unsyncedStates } from '../outbox.ts';
import { expensesOf } from '../paid-ahead.ts';

/** The ids of rows that only this device has: unanswered changes, files still to be sent, and the sample data. */
export const unsentRows: Sql = joined(
  [
    sql`SELECT entity_id AS id FROM ${outboxOps} WHERE state IN ${unsyncedStates}`,
    expensesOf(sql`state IN ${unsyncedStates}`),
    sql`SELECT id FROM ${attachments} WHERE upload_status = 'pending_upload'`,
    sampleRows,
    ...syncedTables
      .filter(({ sync: { scope } }) => typeof scope === 'object' && scope.parent === cases.name)
      .map((table) => sql`SELECT id FROM ${table} WHERE case_id IN (${sampleRows})`),
  ],
  ' UNION ',
);
