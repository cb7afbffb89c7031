import type { Database, Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row, SyncedTable } from '#core/db/table.ts';
import type { SyncWrites } from '#core/sync/sync-writer.ts';
import type { Random } from '../../sample/random.ts';

/**
 * One thing that somebody does, written as the app writes it, with the app's own guess at the server's figures. Often
 * there is nothing to do it with.
 */
export type Work = (shop: Shop) => Promise<unknown>;

/** What people do in one part of the app. Another part is a file beside this one, and a line in `index.ts`. */
export interface WorkKind {
  /** What belongs together, and reaches the server whole or not at all. What stands here twice comes up more often. */
  readonly actions?: readonly Work[];
  /** Changes of one row, which may join the change before them. */
  readonly edits?: readonly Work[];
}

export interface Shop {
  readonly tx: Reader & SyncWrites & Pick<Database, 'run'>;
  readonly random: Random;
  /** What the device's clock shows. */
  readonly now: number;
  /** A text or amount that nobody has written yet. */
  readonly news: number;
}

export const currency = 'DZD';

type Known = Pick<Shop, 'tx' | 'random'>;

/** The table's live rows, or those that fit. */
export async function rows<T extends SyncedTable>(
  { tx }: Pick<Shop, 'tx'>,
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
