import { closedStatuses } from '#core/codes/cases.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { unsyncedStates } from '#core/sync/outbox.ts';
import { pullCursorVersion } from '#core/sync/sync-messages.ts';
import { readState } from '#core/sync/sync-state.ts';

/**
 * How many of the last visits ended on this device alone: the server has not heard of it, or what it made of the bill is not
 * here yet. Until then a colleague's fee may still be added, or the colleague's own hand-over may be the one that counts.
 */
export async function countUnheardEndings(read: Reader, caseId: string): Promise<number> {
  const pulled = pullCursorVersion(await readState(read, 'pull_cursor')) ?? null;
  return countRows(
    read,
    sql`${outboxOps} WHERE entity_id = ${caseId} AND entity = 'cases' AND op = 'transition'
      AND changes ->> 'status' IN ${closedStatuses}
      AND (state IN ${unsyncedStates} OR state = 'applied' AND server_version > ${pulled})`,
  );
}
