import type { Transaction } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { actionsAmong, asTold } from '../issues/actions-to-settle.ts';
import { latestOperation } from '../outbox.ts';
import { newValues } from './accepted-values.ts';
import type { ToldChange, Writers } from './asked.ts';
import { closedToAll, findForbidden } from './find-forbidden.ts';

/** The author has lost the right since they opened what they are saving. */
export class NoLongerAllowed extends ExplainedError {
  override name = 'NoLongerAllowed';

  constructor({ op, entity }: ToldChange) {
    super(`NoLongerAllowed: ${op} ${entity}`, 'errors.forbidden');
  }
}

/**
 * Runs `work` and checks what it wrote against the author's present rights. Without the right it throws, and the transaction
 * is undone. `work` calls `willChange` before it changes a row: keeping a value as it was needs no right.
 */
export async function asAllowed<T>(
  tx: Transaction,
  writers: Writers,
  work: (willChange: (row: SyncedRow) => void) => Promise<T>,
): Promise<T> {
  const before = new Map<string, SyncedRow>();
  const note = (row: SyncedRow) => {
    if (!before.has(row.id)) before.set(row.id, row);
  };
  const [latest, done] = await Promise.all([latestOperation(tx), work(note)]);
  const written = await tx.all(sql`SELECT * FROM ${outboxOps} WHERE seq > ${latest} ORDER BY seq`, outboxOps);
  for (const operations of actionsAmong(written)) {
    const action = operations.map(asTold);
    for (const operation of action) {
      const table = syncedTableNamed(operation.entity);
      if (!table) continue;
      const row = operation.op === 'create' ? undefined : before.get(operation.entity_id);
      const change = { read: tx, operation, action, before: row, writers };
      const values = newValues(table, operation, row);
      const forbidden = await findForbidden(table, { ...change, values });
      if (closedToAll.some((code) => code === forbidden)) throw closedError(operation, values);
      if (forbidden) throw new NoLongerAllowed(operation);
    }
  }
  return done;
}

/** Not even the owner could save this: a button does more than `writing-rights.ts` knows of. */
function closedError({ op, entity }: ToldChange, values: object): Error {
  return new Error(`writing-rights.ts lets nobody ${op} ${entity} (${Object.keys(values).join(', ')})`);
}
