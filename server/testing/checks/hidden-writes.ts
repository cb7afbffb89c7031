/*
 * Replays a device's pending updates and transitions to find which values its rows should show,
 * then reads those rows and reports the ones that show something else. The replay fills a map
 * keyed by row id and column name, where later changes overwrite earlier ones and transitions or
 * implied values take entries out again. Values in tables about to be reshaped, in hidden columns
 * or in rows out of reach are not reported. Reach is asked of the server, but with the branches
 * that the device last learned.
 */
import { readObject } from '#core/data/json.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { Column } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { readHidden } from '#core/sync/pull/hidden-values.ts';
import { readReshapeTables } from '#core/sync/pull/reshape-tables.ts';
import { readState } from '#core/sync/sync-state.ts';
import { encodeValue, type WireRow } from '#core/sync/wire.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { Member } from '../../accounts/member.ts';
import { outOfReach } from '../../sync/visible-rows.ts';
import { impliedBy, isGoneOnceReopened } from '../implied-values.ts';
import type { SimulatedDevice } from '../simulated-device.ts';

/** Waiting changes that their own device no longer shows, although its member may see them. */
export async function hiddenWrites(server: Database, device: SimulatedDevice): Promise<string[]> {
  const { database } = device;
  const faults: string[] = [];
  const member = await asTheDeviceKnows(device);
  // A member who got more rights gets these rows with the next sync.
  const arriving = await readReshapeTables(database);
  const isHidden = await readHidden(database);
  // The order by seq matters, because the last change to a field decides what is expected.
  const pending = await database.all(
    sql`SELECT * FROM ${outboxOps} WHERE state = 'pending' ORDER BY seq`,
    outboxOps,
  );
  const waiting = pending.filter(({ op }) => op === 'update' || op === 'transition');
  // New rows are not checked themselves. Their contents are kept by id to find the parents of rows
  // that the server may not have yet.
  const made = new Map(
    pending.flatMap(({ op, entityId, changes }) =>
      op === 'create' ? [[entityId, JSON.parse(changes) as WireRow]] : [],
    ),
  );
  /** A new row that was not sent yet belongs to the branch of its parent. */
  async function isOutOfReach(table: SyncedTable, id: string): Promise<boolean> {
    // Climbs through waiting new rows until it meets one without a known parent, and asks the
    // server about that one. For a new row under a new parent A, itself under an existing B, the
    // question is about B.
    const { scope } = table.sync;
    const parent = typeof scope === 'object' && made.get(id)?.[sqlName(scope.via)];
    if (typeof parent === 'string' && typeof scope === 'object')
      return isOutOfReach(syncedTableNamed(scope.parent)!, parent);
    return (await outOfReach(server, member, table, [id])).has(id);
  }
  const expected = new Map<string, { table: SyncedTable; id: string; name: string; value: unknown }>();
  for (const { op, entity, entityId, changes, meta } of waiting) {
    const table = syncedTableNamed(entity)!;
    if (op === 'transition') {
      // Only earlier expectations are removed here. An update that comes after the transition puts
      // its fields back.
      const gone = Object.keys(table.columns).filter((field) => isGoneOnceReopened(table, field));
      for (const field of gone) expected.delete(entityId + sqlName(field));
      continue;
    }
    // The changes are keyed by column name, while the table's columns are keyed by field. That is
    // why the deletions go through sqlName to hit the same keys.
    for (const [name, value] of Object.entries(JSON.parse(changes) as WireRow)) {
      expected.set(entityId + name, { table, id: entityId, name, value });
    }
    // The next pull restores these values until the change has been sent.
    const implied = Object.keys(impliedBy(table, readObject(meta)));
    // This has to follow the loop above, so that implied fields are dropped even if this same
    // change has just set them.
    for (const field of implied) expected.delete(entityId + sqlName(field));
  }
  for (const { table, id, name, value } of expected.values()) {
    if (arriving.includes(table.name) || isHidden(columnNamed(table, name)[1])) continue;
    // The stored changes hold wire values, so the local value is encoded the same way before the
    // two are compared.
    const shown = await wireValue(database, table, id, name);
    // The server is asked last, and only about values that differ.
    if (!sameValue(shown, value) && !(await isOutOfReach(table, id)))
      faults.push(`${member.userId} no longer sees ${table.name}.${name} = ${value} but ${shown}`);
  }
  return faults;
}

/** The member with the rights that their device learned with its last pull. */
async function asTheDeviceKnows({ member, database }: SimulatedDevice): Promise<Member> {
  // Without a list of branches in the saved state, the member stays as they are.
  const me = readObject(await readState(database, 'me'));
  return Array.isArray(me.branch_scope) ? { ...member, branchIds: me.branch_scope } : member;
}

/**
 * A missing row is encoded like a null value, so it is not told apart from an empty column.
 */
async function wireValue(database: Database, table: SyncedTable, id: string, name: string): Promise<unknown> {
  const row = await database.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, table);
  const [field, column] = columnNamed(table, name);
  return encodeValue(column, ((row as Record<string, SqlValue> | undefined)?.[field] ?? null) as SqlValue);
}

/**
 * The name must belong to a column of the table. Otherwise nothing is found, and callers fail when
 * they take the result apart.
 */
function columnNamed(table: SyncedTable, name: string): [field: string, column: Column] {
  return Object.entries(table.columns).find(([field, column]) => sqlName(field, column) === name)!;
}
