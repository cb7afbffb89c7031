import { json, string, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { openStates } from './outbox.ts';
import type { WireRow } from './wire.ts';

/** By row id, the columns with local values that the server has not answered yet: what it sends must not replace them. */
export type PendingFields = ReadonlyMap<string, ReadonlySet<string>>;

export async function pendingLocalFields(read: Reader, entityId?: string): Promise<PendingFields> {
  const ofRow = entityId === undefined ? sql`1` : sql`entity_id = ${entityId}`;
  const operations = await read.all(
    sql`SELECT entity_id, op, changes FROM ${outboxOps} WHERE state IN ${openStates} AND ${ofRow}`,
    { entityId: uuid(), op: string(), changes: json() },
  );
  const fields = new Map<string, Set<string>>();
  for (const { entityId, op, changes } of operations) {
    const known = fields.get(entityId) ?? new Set();
    fields.set(entityId, known);
    for (const name of Object.keys(JSON.parse(changes) as WireRow)) known.add(name);
    if (op === 'delete') known.add('deleted_at');
  }
  return fields;
}
