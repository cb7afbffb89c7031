/*
 * Builds one page of a shop's changes for one member. Rows newer than the cursor are read table by
 * table, merged by version, cut to the limit and completed with what belongs to them. They are
 * then sorted into changes, deletions and rows that the device must drop, depending on what the
 * member may see. Everything is read in one transaction, so that the rows, the rights and the new
 * cursor describe the same moment. The current version of a shop is also used when operations are
 * pushed.
 */
import { integer } from '#core/db/column.ts';
import type { Database, Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { Json, WireRow } from '#core/sync/wire.ts';
import { staffOn } from '../accounts/device-members.ts';
import type { Member } from '../accounts/member.ts';
import { toldRightsOf } from '../accounts/roles/told-rights.ts';
import { asMember } from '../accounts/staff.ts';
import { forgottenAmong } from '../customers/personal-data.ts';
import { shopVersions } from '../store/server-tables.ts';
import { cursorAt, versionOf } from './cursor.ts';
import { keepersOn } from './kept-rows.ts';
import { type Change, restOf } from './rest-of-page.ts';
import { maySee, outOfReach, rowsForMember } from './visible-rows.ts';

interface PullQuery {
  /**
   * The cursor from the last page. Without one, the device counts as new if that yields version 0.
   */
  readonly since?: string | undefined;
  /**
   * Bounds the changes that move the cursor. The page itself can be longer, because the rest of
   * what was cut is added.
   */
  readonly limit: number;
  readonly tables?: readonly string[] | undefined;
  /** All others but the id are left out. */
  readonly columns?: readonly string[] | undefined;
}

type ByTable<T> = Record<string, T[]>;

/** The changes since the cursor, oldest first, limited to what the member may see. */
export function pullPage(database: Database, member: Member, query: PullQuery) {
  const { since, limit, tables, columns } = query;
  return database.transaction(async (tx) => {
    const from = versionOf(since);
    const keeperOf = await keepersOn(tx, member);
    const wanted = syncedTables.filter(
      (table) => maySee(keeperOf(table), table) && (!tables || tables.includes(table.name)),
    );
    // If the device is already at this version, no table is queried at all.
    const newest = await currentVersion(tx, member.tenantId);
    const found: Change[] = [];
    for (const table of from < newest ? wanted : []) {
      // One table could fill the whole page, so each is read up to the limit. The extra row shows
      // that more is waiting. With a limit of 2 and versions 3, 5, 9 in one table and 4 in
      // another, the page takes 3 and 4, and 5 proves that there is more.
      const rows = await changedRows(tx, member, table, from, limit + 1);
      found.push(...rows.map((row) => ({ table, row })));
    }
    found.sort((a, b) => a.row.syncVersion - b.row.syncVersion);
    const regular = found.slice(0, limit);
    const hasMore = found.length > limit;
    const colleagues = (await staffOn(tx, [member.deviceId])).filter(({ user }) => user.id !== member.userId);
    // The cursor stops at the last regular row, not at the added ones, whose versions can be
    // higher: rows in between would be skipped. On the last page it moves to the shop's version,
    // which also passes changes in tables that were left out.
    const next = hasMore ? regular.at(-1)!.row.syncVersion : newest;
    const page = hasMore ? [...regular, ...(await restOf(tx, member, regular, wanted))] : regular;
    return {
      next_cursor: cursorAt(next),
      has_more: hasMore,
      ...(await byTable(tx, { member, keeperOf, columns }, page, from > 0)),
      me: {
        ...toldRightsOf(member),
        kept_branch_scope: keeperOf(cases).branchIds,
        hidden_tables: syncedTables
          .filter((table) => !maySee(keeperOf(table), table))
          .map(({ name }) => name),
        colleagues: colleagues.map((one) => toldRightsOf(asMember(one, member.deviceId))),
      },
    };
  });
}

interface Recipient extends Pick<PullQuery, 'columns'> {
  readonly member: Member;
  readonly keeperOf: (table: SyncedTable) => Member;
}

/**
 * Puts each row in at most one list. A table gets a list only once it has an entry, so readers
 * must expect missing keys.
 */
async function byTable(
  read: Reader,
  { member, keeperOf, columns }: Recipient,
  page: readonly Change[],
  knowsOlder: boolean,
) {
  const changes: ByTable<WireRow> = {};
  const tombstones: ByTable<WireRow> = {};
  const evictions: ByTable<string> = {};
  const put = <T extends Json>(lists: ByTable<T>, table: SyncedTable, item: T) => {
    lists[table.name] ??= [];
    lists[table.name]!.push(item);
  };
  for (const table of new Set(page.map((entry) => entry.table))) {
    const rows = page.filter((entry) => entry.table === table).map(({ row }) => row);
    const forMember = rowsForMember(member, table, columns);
    // Judged by what the device keeps for this table, whereas the contents of a row are cut to the
    // rights of the member who asks.
    const foreign = await outOfReach(
      read,
      keeperOf(table),
      table,
      rows.map(({ id }) => id),
    );
    const deleted = rows.filter(({ deletedAt }) => deletedAt !== null).map(({ id }) => id);
    const forgotten = await forgottenAmong(read, table, deleted);
    for (const row of rows) {
      // Comes before the check for deletion, so that a forgotten row is dropped by its id alone
      // and leaves no tombstone.
      if (foreign.has(row.id) || forgotten.has(row.id)) {
        // A device that starts from nothing has no older copy to drop. The same holds for
        // tombstones.
        if (knowsOlder) put(evictions, table, row.id);
      } else if (row.deletedAt !== null) {
        if (!knowsOlder) continue;
        const deletedAt = new Date(row.deletedAt).toISOString();
        put(tombstones, table, { id: row.id, deleted_at: deletedAt, sync_version: row.syncVersion });
      } else put(changes, table, forMember(row));
    }
  }
  return { changes, tombstones, evictions };
}

/** The plus keeps SQLite from using the index on the shop, which would go through all of its rows. */
function changedRows(read: Reader, { tenantId }: Member, table: SyncedTable, from: number, limit: number) {
  return read.all(
    sql`SELECT * FROM ${table} WHERE +tenant_id = ${tenantId} AND sync_version > ${from} ORDER BY sync_version LIMIT ${limit}`,
    asStored(table),
  ) as Promise<SyncedRow[]>;
}

export async function currentVersion(read: Reader, tenantId: string): Promise<number> {
  const row = await read.first(sql`SELECT version FROM ${shopVersions} WHERE tenant_id = ${tenantId}`, {
    version: integer(),
  });
  // A shop without a noted version counts as 0, so a first pull finds nothing newer and reads no
  // rows.
  return row?.version ?? 0;
}
