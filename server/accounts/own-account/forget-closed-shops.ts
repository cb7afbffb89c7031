/*
 * Empties shops that closed at least `CLOSING_TIME` ago: first their files, then their rows in one
 * transaction per shop. Rows that carry no tenant id are found through the rows they belong to,
 * which fixes the order of the deletes. A few tables keep their rows, stripped of names and
 * secrets.
 */
import type { Transaction } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick, type Table } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import type { ServerContext } from '../../context.ts';
import * as store from '../../store/server-tables.ts';
import { CLOSING_TIME } from '../staff.ts';
import { nobody, noSecrets } from './forgotten-member.ts';

const { shops, credentials, roles, sessions, shopVersions } = store;

/** Keep nothing but ids and times: a device that was away for long still learns that its shop is gone. */
const kept: readonly Table[] = [shops, users, credentials, roles, sessions, shopVersions];

/** Deletes everything that closed shops have stored, once their owners can no longer sign in to download it. */
export async function forgetClosedShops({ database, files, now }: ServerContext): Promise<void> {
  // An empty name marks a shop that is already done, so later runs skip it. An open shop has no
  // `closed_at`, and a comparison with NULL never holds in SQL.
  const over = sql`closed_at <= ${now() - CLOSING_TIME} AND name <> ''`;
  for (const { id } of await database.all(sql`SELECT id FROM ${shops} WHERE ${over}`, pick(shops, 'id'))) {
    // If the transaction below fails, the shop keeps its name, so the next run finds it again and
    // repeats both steps.
    await files.delete(id);
    await database.transaction((tx) => forgetShop(tx, id));
  }
}

async function forgetShop(tx: Transaction, tenantId: string): Promise<void> {
  const ofShop = sql`tenant_id = ${tenantId}`;
  const idsOf = (table: Table) => sql`(SELECT id FROM ${table} WHERE ${ofShop})`;
  const ofRows = syncedTables.map((table) => sql`row_id IN ${idsOf(table)}`);
  const parts: readonly (readonly [Table, Sql])[] = [
    [store.notifications, sql`user_id IN ${idsOf(users)}`],
    [store.notificationChoices, sql`user_id IN ${idsOf(users)}`],
    [store.pushTokens, sql`user_id IN ${idsOf(users)}`],
    [store.prints, sql`case_id IN ${idsOf(cases)}`],
    [store.supportMessages, sql`ticket_id IN ${idsOf(store.supportTickets)}`],
    [store.importRefusals, sql`import_id IN ${idsOf(store.imports)}`],
    [store.importChanges, sql`import_id IN ${idsOf(store.imports)}`],
    [store.uploadedRows, sql`upload_id IN ${idsOf(store.uploads)}`],
    ...ofRows.flatMap((rows) => [[store.columnTimes, rows] as const, [store.formerPrices, rows] as const]),
  ];
  const owned = [...syncedTables, ...store.serverTables].filter(
    (table) => 'tenantId' in table.columns && !kept.includes(table),
  );
  // The order matters. If `cases` were emptied first, the subquery for `prints` would find no ids
  // and the prints would stay behind.
  await tx.batch([
    ...parts.map(([table, which]) => sql`DELETE FROM ${table} WHERE ${which}`),
    ...owned.map((table) => sql`DELETE FROM ${table} WHERE ${ofShop}`),
    update(users, nobody, ofShop),
    update(credentials, noSecrets, ofShop),
    update(shops, { name: '', slug: '', address: null, legal: '[]' }, sql`id = ${tenantId}`),
  ]);
}
