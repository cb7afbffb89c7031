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
 * One thing that somebody does, through the same functions that the app's screens call. It does nothing if there is
 * nothing to do it with. Each part of the app has its own file with such work, and a line in `index.ts`.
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
  /** The time on the device's clock. */
  readonly now: number;
  /** Where the member works. */
  readonly branchId: string | undefined;
  /** Where they may work. None means everywhere. */
  readonly branchIds: readonly string[];
  /** A number that was not used yet, to make new texts and amounts unique. */
  readonly news: number;
  /**
   * The member's rights. The app offers only what they allow, and the server must not refuse any of that for want of a
   * right.
   */
  readonly permissions: ReadonlySet<Permission>;
  /** The statuses that the member may give to a repair. Undefined means any. */
  readonly statusTargets: readonly CaseStatus[] | undefined;
}

export interface Shop extends Circumstances {
  readonly writer: SyncWriter;
  readonly database: Database;
  /** Calls that only the server can carry out. Their answers may get lost. */
  readonly api: Pick<ApiClient, 'call'>;
  readonly userId: string;
}

/** The shop as one transaction sees it. */
export interface OpenShop extends Circumstances {
  readonly tx: SyncTransaction;
}

/**
 * Wraps work for which the app has no single function. It is written as one action, with the app's guesses at the
 * server's figures.
 */
export const asAction =
  (work: (shop: OpenShop) => Promise<unknown>): Work =>
  ({ writer, ...shop }) =>
    writer.transaction((tx) => work({ ...shop, tx }));

/** Work that the app only offers to members with one of these permissions. */
export const offeredTo = (anyOf: readonly Permission[], ...works: readonly Work[]): Work[] =>
  works.map((work) => async (shop) => mayAny(shop.permissions, anyOf) && work(shop));

/**
 * Whether the server has refused a request. If it could not be reached, the request may still have been carried out.
 */
export function hasServerRefused(error: unknown): boolean {
  if (!(error instanceof ExplainedError)) throw error;
  return !(error instanceof ServerNeeded);
}

export const currency = 'DZD';

interface Known {
  readonly tx: Reader;
  readonly random: Random;
}

/** The rows of a table that are not deleted, and that match the condition if there is one. */
export async function rows<T extends SyncedTable>(
  { tx }: Pick<Known, 'tx'>,
  table: T,
  fits: (row: Row<T>) => boolean = () => true,
): Promise<Row<T>[]> {
  const live = await tx.all(sql`SELECT * FROM ${table} WHERE deleted_at IS NULL ORDER BY id`, table);
  return (live as Row<T>[]).filter(fits);
}

/** A random one of these rows. Undefined if there is none. */
export async function one<T extends SyncedTable>(
  known: Known,
  table: T,
  fits?: (row: Row<T>) => boolean,
): Promise<Row<T> | undefined> {
  const live = await rows(known, table, fits);
  return live.length > 0 ? known.random.pick(live) : undefined;
}
