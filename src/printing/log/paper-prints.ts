import type { Database, Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { paperPrints } from '#core/db/tables/paper-prints.ts';

/** How often this device has printed some documents. */
export interface PaperPrints {
  count(subjectId: string): number;
  /** Counts one more print. */
  add(subjectId: string): Promise<void>;
}

/**
 * The prints of documents by the id or number of what they are about: a sale, a used device, a quote, an invoice or a payment.
 *
 *     const prints = await loadPaperPrints(database, [sale.id]);
 *     if (prints.count(sale.id) > 0) markAsDuplicate();
 */
export async function loadPaperPrints(
  database: Database,
  subjectIds: readonly string[],
): Promise<PaperPrints> {
  const counts = await readPaperPrints(database, subjectIds);
  const count = (subjectId: string) => counts.get(subjectId) ?? 0;
  return {
    count,
    async add(subjectId) {
      counts.set(subjectId, count(subjectId) + 1);
      await database.run(
        sql`INSERT INTO ${paperPrints} (subject_id, prints) VALUES (${subjectId}, 1)
            ON CONFLICT (subject_id) DO UPDATE SET prints = prints + 1`,
      );
    },
  };
}

export async function readPaperPrints(
  read: Reader,
  subjectIds: readonly string[],
): Promise<Map<string, number>> {
  const rows = await read.all(
    sql`SELECT * FROM ${paperPrints} WHERE subject_id IN ${subjectIds}`,
    paperPrints,
  );
  return new Map(rows.map(({ subjectId, prints }) => [subjectId, prints]));
}
