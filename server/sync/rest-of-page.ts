import type { Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { Member } from '../accounts/member.ts';

export interface Change {
  readonly table: SyncedTable;
  readonly row: SyncedRow;
}

/** What people read as one thing, with all that belongs to it. */
const wholes: readonly SyncedTable[] = [cases, sales, quotes, payments];

/**
 * The rest of each repair, sale, quote or payment of which a page has only a part. Without it, if the line breaks before the next
 * page, somebody could work on a repair without its devices. The next page brings these rows again.
 */
export async function restOf(
  read: Reader,
  { tenantId }: Member,
  page: readonly Change[],
  wanted: readonly SyncedTable[],
): Promise<Change[]> {
  const last = page.at(-1)!.row.syncVersion;
  const rest: Change[] = [];
  for (const whole of wholes) {
    const parts = wanted.flatMap((table) => {
      const link = linkTo(whole, table);
      return link ? [{ table, link }] : [];
    });
    const ids = new Set(
      parts.flatMap(({ table, link }) =>
        page.filter((change) => change.table === table).map(({ row }) => row[link as keyof SyncedRow]),
      ),
    );
    for (const { table, link } of ids.size > 0 ? parts : []) {
      const rows = await read.all(
        sql`SELECT * FROM ${table}
            WHERE ${new Sql(sqlName(link))} IN ${[...ids]} AND +tenant_id = ${tenantId} AND sync_version > ${last}`,
        asStored(table),
      );
      rest.push(...(rows as SyncedRow[]).map((row) => ({ table, row })));
    }
  }
  return rest;
}

function linkTo(whole: SyncedTable, table: SyncedTable): string | undefined {
  if (table === whole) return 'id';
  const { scope } = table.sync;
  return typeof scope === 'object' && scope.parent === whole.name ? scope.via : undefined;
}
