import { once } from 'node:events';
import { buffer } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { createGzip } from 'node:zlib';
import { newId } from '#core/data/new-id.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { Database } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import type { Member } from '../accounts/member.ts';
import { toldRightsOf } from '../accounts/roles/told-rights.ts';
import { Refusal } from '../http/refusal.ts';
import { cursorAt } from './cursor.ts';
import { keepersOn } from './kept-rows.ts';
import { currentVersion } from './pull.ts';
import { maySee, outOfReach, rowsForMember } from './visible-rows.ts';

const ROWS_AT_ONCE = 1000;
/** A device that comes back after its copy was dropped gets a new one. */
const MOST_KEPT = 4;
/** How long a request waits for the copy. For a large shop, the device has to ask again. */
const PATIENCE_MS = 10_000;

interface Snapshot {
  readonly id: string;
  readonly member: Member;
  readonly copy: Promise<Copy | 'failed'>;
}

interface Copy {
  readonly cursor: string;
  readonly rowCounts: Readonly<Record<string, number>>;
  /** Compressed. One row in each line: `{"t": "customers", "r": {…}}`. */
  readonly file: Buffer;
}

/** What a device is told about the copy before it downloads the file. */
export async function snapshotInfo({ id, copy }: Snapshot, patience = PATIENCE_MS) {
  const made = await Promise.race([copy, wait(patience, 'preparing', { ref: false })]);
  if (typeof made === 'string') return { snapshot_id: id, status: made };
  const { cursor, rowCounts, file } = made;
  return { snapshot_id: id, status: 'ready', cursor, row_counts: rowCounts, size_bytes: file.length };
}

/** Makes copies of whole shops for new devices. They are kept for a while, so that downloads can be resumed. */
export class Snapshots {
  readonly #database: Database;
  readonly #kept: Snapshot[] = [];

  constructor(database: Database) {
    this.#database = database;
  }

  /** Starts making a copy. */
  make(member: Member): Snapshot {
    const copy = this.#copy(member).catch((error: unknown) => {
      console.error(error);
      return 'failed' as const;
    });
    const snapshot = { id: newId(), member, copy };
    this.#kept.unshift(snapshot);
    this.#kept.splice(MOST_KEPT);
    return snapshot;
  }

  /** Only returned to the member it was made for, as long as they may see all that is in it. */
  find(asking: Member, id: string): Snapshot {
    const found = this.#kept.find(
      ({ member, ...kept }) =>
        kept.id === id &&
        member.deviceId === asking.deviceId &&
        sameValue(toldRightsOf(member), toldRightsOf(asking)),
    );
    if (!found) throw new Refusal(404, 'not_found');
    return found;
  }

  async fileOf(member: Member, id: string): Promise<Buffer> {
    const copy = await this.find(member, id).copy;
    if (copy === 'failed') throw new Refusal(404, 'not_found');
    return copy.file;
  }

  async #copy(member: Member): Promise<Copy> {
    const version = await currentVersion(this.#database, member.tenantId);
    const gzip = createGzip();
    const file = buffer(gzip);
    const rowCounts: Record<string, number> = {};
    const keeperOf = await keepersOn(this.#database, member);
    for (const table of syncedTables.filter((table) => maySee(keeperOf(table), table))) {
      const forMember = rowsForMember(member, table);
      for await (const rows of this.#rowsOf(keeperOf(table), table, version)) {
        const lines = rows.map((row) => `${JSON.stringify({ t: table.name, r: forMember(row) })}\n`);
        if (!gzip.write(lines.join(''))) await once(gzip, 'drain');
        rowCounts[table.name] = (rowCounts[table.name] ?? 0) + rows.length;
      }
    }
    gzip.end();
    return { cursor: cursorAt(version), rowCounts, file: await file };
  }

  /**
   * Rows that are not deleted, limited to what the member may see, and found like `changedRows`. Changes made meanwhile
   * come with the device's first pull.
   */
  async *#rowsOf(member: Member, table: SyncedTable, version: number): AsyncGenerator<SyncedRow[]> {
    for (let last = 0; ; ) {
      const rows = (await this.#database.all(
        sql`SELECT * FROM ${table} WHERE +tenant_id = ${member.tenantId} AND sync_version > ${last}
              AND sync_version <= ${version} AND deleted_at IS NULL
            ORDER BY sync_version LIMIT ${ROWS_AT_ONCE}`,
        asStored(table),
      )) as SyncedRow[];
      const ids = rows.map(({ id }) => id);
      const foreign = await outOfReach(this.#database, member, table, ids);
      yield rows.filter(({ id }) => !foreign.has(id));
      if (rows.length < ROWS_AT_ONCE) return;
      last = rows.at(-1)!.syncVersion;
    }
  }
}
