import type { Database, Transaction, Writer } from '#core/db/database.ts';
import { joined, Sql, sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { pendingLocalFields } from '../pending-fields.ts';
import type { SyncApi } from '../sync-api.ts';
import type { PullPage } from '../sync-messages.ts';
import type { WireRow } from '../wire.ts';
import { readHidden } from './hidden-values.ts';
import { PulledRows } from './pulled-rows.ts';
import { readReshapeTables } from './reshape-tables.ts';
import {
  readTablesToReveal,
  type Values,
  valuesOfRights,
  valuesWhere,
  writeTablesToReveal,
} from './values-of-rights.ts';

/** Removes what the member may not see, and notes what they may see now. */
export async function changeValuesOfRights(
  tx: Transaction,
  before: WireRow | '' | undefined,
  after: WireRow,
): Promise<void> {
  const { lost, won } = valuesOfRights(before, after);
  await hideValues(tx, lost);
  const whole = await readReshapeTables(tx);
  const names = [...(await readTablesToReveal(tx)), ...won.map(({ table }) => table.name)];
  await writeTablesToReveal(
    tx,
    names.filter((name) => !whole.includes(name)),
  );
}

async function hideValues(write: Writer, lost: readonly Values[]): Promise<void> {
  if (lost.length === 0) return;
  const column = (name: string) => new Sql(`"${name}"`);
  await write.batch([
    ...lost.map(({ table, names }) => {
      const emptied = joined(
        names.map((name) => sql`${column(name)} = NULL`),
        ', ',
      );
      const isTold = joined(
        names.map((name) => sql`${column(name)} IS NOT NULL`),
        ' OR ',
      );
      // A row without a version was never sent: only this device has its values.
      return sql`UPDATE ${table} SET ${emptied} WHERE (${isTold}) AND sync_version > 0`;
    }),
    forgetServerRows(lost.map(({ table }) => table.name)),
  ]);
}

/** Server rows that came with refusals may show more than the member's present rights allow. Only their status is kept. */
export function forgetServerRows(names: readonly string[]): Sql {
  return sql`UPDATE ${outboxOps} SET server_record = json_object('status', json_extract(server_record, '$.status'))
             WHERE entity IN ${names} AND server_record IS NOT NULL`;
}

interface RevealContext {
  readonly database: Database;
  readonly api: SyncApi;
  /** Called before each further page, as the whole may take long. */
  readonly meanwhile: () => Promise<unknown>;
}

/** Fetches the values that the member may see now, and none of the rest. */
export async function revealValues({ database, api, meanwhile }: RevealContext): Promise<void> {
  const marked = await readTablesToReveal(database);
  const values = valuesWhere(() => true).filter(({ table }) => marked.includes(table.name));
  const names = values.map(({ table }) => table.name);
  const columns = [...new Set(values.flatMap((one) => one.names))];
  let cursor: string | undefined;
  for (let more = names.length > 0; more; ) {
    const page = await api.pull(cursor, names, columns);
    await database.transaction((tx) => storeValues(tx, page, values), { moreFollows: true });
    cursor = page.nextCursor;
    more = page.hasMore;
    if (more) await meanwhile();
  }
  if (marked.length > 0) {
    const left = (await readTablesToReveal(database)).filter((name) => !marked.includes(name));
    await writeTablesToReveal(database, left);
  }
}

async function storeValues(tx: Transaction, page: PullPage, values: readonly Values[]): Promise<void> {
  const [pending, isHidden] = await Promise.all([pendingLocalFields(tx), readHidden(tx, page.me)]);
  for (const { table, names } of values) {
    const pulled = new PulledRows(table, isHidden);
    const statements = (page.changes[table.name] ?? []).flatMap((row) => {
      const unsent = pending.get(String(row.id));
      const told = names.filter((name) => row[name] !== undefined && !unsent?.has(name));
      return pulled.change(String(row.id), Object.fromEntries(told.map((name) => [name, row[name]!]))) ?? [];
    });
    await tx.batch(statements);
  }
}
