import type { Database } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import type { Member } from '../../accounts/member.ts';
import { maySee, outOfReach, rowsForMember } from '../../sync/visible-rows.ts';
import type { SimulatedDevice } from '../simulated-device.ts';

/** Rows that differ between a device and what the server shows its member. */
export async function disagreements(
  server: Database,
  devices: readonly SimulatedDevice[],
): Promise<string[]> {
  const faults: string[] = [];
  for (const device of devices) {
    const { member, database } = device;
    const refused = await device.refusedRows();
    for (const table of syncedTables.filter((table) => maySee(member, table))) {
      const truth = await liveRows(server, table, member);
      for (const id of await outOfReach(server, member, table, [...truth.keys()])) truth.delete(id);
      const here = await liveRows(database, table, { ...member, isOwner: true });
      for (const id of new Set([...truth.keys(), ...here.keys()])) {
        // What somebody has yet to settle stays with them, also once they may not see it any more.
        if (truth.get(id) === here.get(id) || (!truth.has(id) && refused.has(id))) continue;
        faults.push(`${table.name} ${id}\n  server: ${truth.get(id)}\n  ${member.userId}: ${here.get(id)}`);
      }
    }
  }
  return faults;
}

async function liveRows(
  database: Database,
  table: SyncedTable,
  member: Member,
): Promise<Map<string, string>> {
  const rows = await database.all(sql`SELECT * FROM ${table} WHERE deleted_at IS NULL`, asStored(table));
  const forMember = rowsForMember(member, table);
  return new Map((rows as unknown as SyncedRow[]).map((row) => [row.id, JSON.stringify(forMember(row))]));
}
