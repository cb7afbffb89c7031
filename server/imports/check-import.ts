import { setImmediate as rest } from 'node:timers/promises';
import type { ServerContext } from '../context.ts';
import { readZone } from '../rules/shop-zone.ts';
import { type Import, mappingOf, moveOn, readTable } from './import-jobs.ts';
import { kindOf } from './kinds.ts';
import { portionOf, rowsOf } from './rows.ts';
import type { Examination } from './types/import-kind.ts';

const PORTION = 500;

/** How many rows the app shows for review before the import. */
const SHOWN = 50;

/** Checks every row of a file without writing to the shop. */
export async function checkImport(context: ServerContext, job: Import): Promise<void> {
  try {
    const table = await readTable(context, job);
    const kind = kindOf(job.type);
    const rows = rowsOf(table, mappingOf(job), kind);
    const place = await examinationOf(context, job);
    const lastShown = table.rows[SHOWN - 1]?.line ?? Number.POSITIVE_INFINITY;
    const shown: { row: number; values: object; errors: object }[] = [];
    const totals = { rows: rows.length, valid: 0, errors: 0, duplicates: 0 };
    for (let start = 0; start < rows.length; ) {
      if (context.background.isEnding) return;
      const portion = portionOf(rows, start, PORTION, kind);
      const findings = await kind.examine(place, portion);
      for (const [index, { outcome, errors = {}, isDuplicate }] of findings.entries()) {
        if (outcome === 'refused') totals.errors++;
        else if (outcome !== 'skipped') totals.valid++;
        if (isDuplicate) totals.duplicates++;
        const { line, values } = portion[index]!;
        if (line <= lastShown) shown.push({ row: line, values, errors });
      }
      start += portion.length;
      await rest();
    }
    const preview = JSON.stringify(shown.sort((a, b) => a.row - b.row));
    await moveOn(context, job, ['validating'], { status: 'ready', preview, totals: JSON.stringify(totals) });
  } catch (error) {
    console.error(error);
    // After an error the user can change the columns and check again.
    await moveOn(context, job, ['validating'], { status: 'mapping' });
  }
}

/** What the check of rows needs to know of the shop and of the chosen options. */
export async function examinationOf(
  { database, now }: Pick<ServerContext, 'database' | 'now'>,
  { tenantId, strategy, updateQuantities }: Import,
): Promise<Examination> {
  return {
    tx: database,
    tenantId,
    now: now(),
    zone: await readZone({ tx: database, tenantId }),
    strategy,
    options: { updateQuantities },
    brought: new Map(),
  };
}
