import type { ApiClient } from '#core/api/api-client.ts';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { mayAny, type Permission } from '#core/auth/permissions.ts';
import type { CaseStatus } from '#core/codes/cases.ts';
import type { Database, Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row, SyncedTable } from '#core/db/table.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { SyncTransaction, SyncWriter } from '#core/sync/sync-writer.ts';
import type { Random } from '../../sample/random.ts';

/**
 * One thing that somebody does: what the app does for them, called as its screens call it. Often there is nothing to do
 * it with. What people do in another part of the app is a file beside this one, and a line in `index.ts`.
 *
 *     export const noteWork: readonly Work[] = [
 *       async ({ writer, database, random, news }) => {
 *         const repair = await one({ tx: database, random }, cases);
 *         if (repair) await writer.transaction(addCaseNote, repair.id, String(news));
 *       },
 *     ];
 */
export type Work = (shop: Shop) => Promise<unknown>;

interface Circumstances {
  readonly random: Random;
  /** What the device's clock shows. */
  readonly now: number;
  /** A text or amount that nobody has written yet. */
  readonly news: number;
  /** What the member may do. The app offers nothing else, and nothing that it offers may be refused for want of a right. */
  readonly permissions: ReadonlySet<Permission>;
  /** The statuses that they may move a repair to; nothing is any. */
  readonly statusTargets: readonly CaseStatus[] | undefined;
}

export interface Shop extends Circumstances {
  readonly writer: SyncWriter;
  readonly database: Database;
  /** What only the server does. Its answer may be lost. */
  readonly api: Pick<ApiClient, 'call'>;
  readonly userId: string;
}

/** The shop as one transaction sees it. */
export interface OpenShop extends Circumstances {
  readonly tx: SyncTransaction;
}

/** Work for which the app has no function: written here, as one action, with the app's guess at the server's figures. */
export const asAction =
  (work: (shop: OpenShop) => Promise<unknown>): Work =>
  ({ writer, ...shop }) =>
    writer.transaction((tx) => work({ ...shop, tx }));

/** Work that the app offers to those who hold one of these permissions. */
export const offeredTo = (anyOf: readonly Permission[], ...works: readonly Work[]): Work[] =>
  works.map((work) => async (shop) => mayAny(shop.permissions, anyOf) && work(shop));

/** Whether the server has refused; where it could not be reached, it may have done what it was asked. */
export function isRefused(error: unknown): boolean {
  if (!(error instanceof ExplainedError)) throw error;
  return !(error instanceof ServerNeeded);
}

export const currency = 'DZD';

interface Known {
  readonly tx: Reader;
  readonly random: Random;
}

/** The table's live rows, or those that fit. */
export async function rows<T extends SyncedTable>(
  { tx }: Pick<Known, 'tx'>,
  table: T,
  fits: (row: Row<T>) => boolean = () => true,
): Promise<Row<T>[]> {
  const live = await tx.all(sql`SELECT * FROM ${table} WHERE deleted_at IS NULL ORDER BY id`, table);
  return (live as Row<T>[]).filter(fits);
}

/** One of them by chance. */
export async function one<T extends SyncedTable>(
  known: Known,
  table: T,
  fits?: (row: Row<T>) => boolean,
): Promise<Row<T> | undefined> {
  const live = await rows(known, table, fits);
  return live.length > 0 ? known.random.pick(live) : undefined;
}
