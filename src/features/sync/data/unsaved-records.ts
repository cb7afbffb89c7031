import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { pullIssues } from '#core/db/tables/pull-issues.ts';
import { live } from '#core/providers/index.ts';

/** A record from the server that could not be stored on this device. */
export type UnsavedRecord = Row<typeof pullIssues>;

export const unsavedRecordsProvider = live('unsavedRecords', (ref) =>
  ref
    .watch(appDatabaseProvider)
    .watch((read) =>
      read.all(sql`SELECT * FROM ${pullIssues} ORDER BY last_seen_at DESC, entity, entity_id`, pullIssues),
    ),
);

/** Hides the message. The record is sent again when it next changes on the server. */
export async function hideUnsavedRecord(write: Writer, { entity, entityId }: UnsavedRecord): Promise<void> {
  await write.run(sql`DELETE FROM ${pullIssues} WHERE entity = ${entity} AND entity_id = ${entityId}`);
}
