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
import { findForbidden } from './find-forbidden.ts';
import { readRecord } from './may-settle.ts';

/** The author had the right when they opened what they saved now. */
export class NoLongerAllowed extends ExplainedError {
  override name = 'NoLongerAllowed';

  constructor({ op, entity }: ToldChange) {
    super(`NoLongerAllowed: ${op} ${entity}`, 'errors.forbidden');
  }
}

/** Does what somebody may do by now, as far as this device has heard. Anything else fails, and leaves nothing behind. */
export async function asAllowed<T>(
  tx: Transaction,
  author: Writers,
  work: (tx: Transaction) => Promise<T>,
): Promise<T> {
  const before = await latestOperation(tx);
  const done = await work(tx);
  const written = await tx.all(sql`SELECT * FROM ${outboxOps} WHERE seq > ${before} ORDER BY seq`, outboxOps);
  for (const operations of actionsAmong(written)) {
    const action = operations.map(asTold);
    for (const operation of action) await refuseForbidden(tx, author, operation, action);
  }
  return done;
}

async function refuseForbidden(
  read: Transaction,
  writers: Writers,
  operation: ToldChange,
  action: readonly ToldChange[],
): Promise<void> {
  const { entity, entity_id: id, op } = operation;
  const table = syncedTableNamed(entity);
  if (!table) return;
  const before = op === 'create' ? undefined : ((await readRecord(read, entity, id)) as unknown as SyncedRow);
  const values = newValues(table, operation, undefined);
  const code = await findForbidden(table, { read, operation, action, before, values, writers });
  if (code) throw new NoLongerAllowed(operation);
}
