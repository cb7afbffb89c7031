import { readObject } from '#core/data/json.ts';
import { json, nullable, string, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { columnsOfVisit } from './next-visit.ts';
import { openStates } from './outbox.ts';
import type { WireRow } from './wire.ts';

/** By row id, the columns with local values that the server has not answered yet: what it sends must not replace them. */
export type PendingFields = ReadonlyMap<string, ReadonlySet<string>>;

export async function pendingLocalFields(
  read: Reader,
  entityId?: string,
  /** Counts only what was done after the operation with this number. */
  after = 0,
): Promise<PendingFields> {
  const ofRow = entityId === undefined ? sql`1` : sql`entity_id = ${entityId}`;
  const operations = await read.all(
    sql`SELECT entity, entity_id, op, changes, meta FROM ${outboxOps}
        WHERE state IN ${openStates} AND ${ofRow} AND seq > ${after}`,
    { entity: string(), entityId: uuid(), op: string(), changes: json(), meta: nullable(json()) },
  );
  const fields = new Map<string, Set<string>>();
  for (const { entity, entityId, op, changes, meta } of operations) {
    const known = fields.get(entityId) ?? new Set();
    fields.set(entityId, known);
    for (const name of Object.keys(JSON.parse(changes) as WireRow)) known.add(name);
    if (op === 'delete') known.add('deleted_at');
    // The server still has the last visit. Whoever works on must not be led back to it.
    if (entity === cases.name && 'reopen' in readObject(meta))
      for (const name of columnsOfVisit) known.add(name);
  }
  return fields;
}
