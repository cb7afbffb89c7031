import type { Reader, Transaction } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { buildsOn, troubledStates } from '../outbox.ts';

const failedStates = ['rejected', 'blocked', 'discarded'] as const;

/** Whether these operations build on others that the server has refused. They cannot succeed before those are settled. */
export async function buildOnRefused(read: Reader, opIds: readonly string[]): Promise<boolean> {
  const parents = sql`(SELECT parent_op_id FROM ${outboxOpParents} WHERE op_id IN ${opIds})`;
  const refused = sql`${outboxOps} WHERE op_id IN ${parents} AND op_id NOT IN ${opIds} AND state IN ${failedStates}`;
  return (await countRows(read, refused)) > 0;
}

/** Blocks operations that build on a refused one, directly or not, and the rest of its action. */
export async function blockDependants(tx: Transaction, now: number): Promise<void> {
  const failed = sql`(SELECT op_id FROM ${outboxOps} WHERE state IN ${failedStates})`;
  const halved = sql`(SELECT group_id FROM ${outboxOps} WHERE state IN ${[...troubledStates, 'discarded']})`;
  let changed: number;
  do {
    changed = await tx.run(
      sql`UPDATE ${outboxOps} SET state = 'blocked', error_code = 'sync_dependency_rejected', updated_at = ${now}
          WHERE state = 'pending' AND (${buildsOn(failed)} OR group_id IN ${halved})`,
    );
  } while (changed > 0);
}

/**
 * Releases operations that were blocked by something that is settled now. The server takes what a device sends last for the
 * latest, so values that it has taken from a later change are left out.
 */
export async function releaseDependants(tx: Transaction, now: number): Promise<void> {
  const changedSince = sql`SELECT json_group_object(key, NULL) FROM ${outboxOps} later, json_each(later.changes)
    WHERE later.entity_id = blocked.entity_id AND later.seq > blocked.seq AND later.op = 'update' AND later.state = 'applied'`;
  await tx.run(
    sql`UPDATE ${outboxOps} AS blocked SET changes = json_patch(changes, (${changedSince}))
        WHERE state = 'blocked' AND op = 'update'`,
  );
  await tx.run(
    sql`UPDATE ${outboxOps} SET state = 'pending', error_code = NULL, updated_at = ${now} WHERE state = 'blocked'`,
  );
  await blockDependants(tx, now);
}
