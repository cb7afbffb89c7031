/*
 * For each device and each synced table that its member may see, builds two maps from row id to
 * JSON text, one from the server and one from the device, and compares them over the ids of both.
 * The server's rows are first cut down to what the member can reach. A difference is then excused
 * if a refusal, a waiting change or a deleted parent explains it, and what is left is reported as
 * text with both versions.
 */
import { uuid } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { pendingLocalFields } from '#core/sync/pending-fields.ts';
import type { WireRow } from '#core/sync/wire.ts';
import type { Member } from '../../accounts/member.ts';
import { maySee, outOfReach, rowsForMember } from '../../sync/visible-rows.ts';
import type { SimulatedDevice } from '../simulated-device.ts';

/** Rows that differ between a device and the server. */
export async function disagreements(
  server: Database,
  devices: readonly SimulatedDevice[],
): Promise<string[]> {
  const faults: string[] = [];
  for (const device of devices) {
    const { member, database } = device;
    const refused = await device.refusedRows();
    const waiting = await pendingLocalFields(database);
    for (const table of syncedTables.filter((table) => maySee(member, table))) {
      const truth = await liveRows(server, table, member);
      // Only the server's side is trimmed, so a row that the device keeps beyond its member's
      // reach counts as a difference unless one of the excuses below applies.
      for (const id of await outOfReach(server, member, table, [...truth.keys()])) truth.delete(id);
      // The member's rights shape only the server's rows. The device's are read as for an owner,
      // so its copy must already look the way the member's rights leave it.
      const here = await liveRows(database, table, { ...member, isOwner: true });
      const orphans = await childrenOfDeleted(server, table);
      for (const id of new Set([...truth.keys(), ...here.keys()])) {
        // A refused change stays on the device until its member settles it, even if they may no longer see the row.
        if (truth.get(id) === here.get(id) || (!truth.has(id) && refused.has(id))) continue;
        // So do the steps that waited for it.
        const steps = waiting.get(id);
        // If the server has qty 1 and the device qty 2 while a change to qty waits, both texts are
        // equal without that field, and the row passes.
        if (steps && without(truth.get(id), steps) === without(here.get(id), steps)) continue;
        if (!here.has(id) && orphans.has(id)) continue;
        faults.push(`${table.name} ${id}\n  server: ${truth.get(id)}\n  ${member.userId}: ${here.get(id)}`);
      }
    }
  }
  return faults;
}

/**
 * A missing row becomes an empty list, so a row that exists on one side only passes only if all
 * its fields are waiting.
 */
function without(row: string | undefined, fields: ReadonlySet<string>): string {
  const values = Object.entries(JSON.parse(row ?? '{}') as WireRow);
  return JSON.stringify(values.filter(([name]) => !fields.has(name)));
}

/** When a device fetches a table again, it leaves out the rows of deleted repairs. */
async function childrenOfDeleted(
  server: Database,
  { name, sync }: SyncedTable,
): Promise<ReadonlySet<string>> {
  // Only a scope given as an object names a parent table. Other tables have no orphans to excuse.
  if (typeof sync.scope !== 'object') return new Set();
  const { via, parent } = sync.scope;
  const rows = await server.all(
    new Sql(
      `SELECT id FROM "${name}" WHERE ${sqlName(via)} IN (SELECT id FROM "${parent}" WHERE deleted_at IS NOT NULL)`,
    ),
    { id: uuid() },
  );
  return new Set(rows.map(({ id }) => id));
}

async function liveRows(
  database: Database,
  table: SyncedTable,
  member: Member,
): Promise<Map<string, string>> {
  // Deleted rows are left out on both sides, so a row deleted on just one of them shows up as
  // undefined against its JSON text.
  const rows = await database.all(sql`SELECT * FROM ${table} WHERE deleted_at IS NULL`, asStored(table));
  const forMember = rowsForMember(member, table);
  return new Map((rows as unknown as SyncedRow[]).map((row) => [row.id, JSON.stringify(forMember(row))]));
}
