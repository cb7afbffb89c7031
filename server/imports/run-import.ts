/*
 * Carries out an import: it cuts the file's rows into portions and writes each in its own inShop
 * call, together with the new totals. A portion that fails is halved until the rows at fault stand
 * alone, and those are recorded as refused. The stored totals connect the steps, as they hold both
 * the place to continue from and the figures for the closing notice.
 */
import { setImmediate as rest } from 'node:timers/promises';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { update, upsertAll } from '#core/db/write.ts';
import type { ServerContext } from '../context.ts';
import { inShop } from '../in-shop.ts';
import { notify, staffConcernedBy } from '../notifications/notify.ts';
import { importFinished, importResult, importStopped } from '../notifications/texts.ts';
import { importRefusals, imports } from '../store/server-tables.ts';
import { examinationOf } from './check-import.ts';
import { type Import, mappingOf, moveOn, readImport, readTable, totalsOf } from './import-jobs.ts';
import { ImportWriter } from './journal/import-writer.ts';
import { keepChanges } from './journal/keep-changes.ts';
import { kindOf } from './kinds.ts';
import { portionOf, rowsOf } from './rows.ts';
import { tellDevices } from './tell-devices.ts';
import type { Finding, ImportRow } from './types/import-kind.ts';

/** In milliseconds. Each portion blocks the shop's data for other members, so it must be short. */
const PORTION_TIME = 60;
const FIRST_ROWS = 20;
const MOST_ROWS = 500;

/**
 * Writes the rows of a file in portions. The progress is saved together with each portion, so an interrupted import
 * continues where it stopped.
 */
export async function runImport(context: ServerContext, job: Import): Promise<void> {
  const kind = kindOf(job.type);
  try {
    const rows = rowsOf(await readTable(context, job), mappingOf(job), kind);
    let count = FIRST_ROWS;
    // The number processed is a place in the order that rowsOf returns, not a line of the file.
    // Continuing relies on the same file and mapping giving the same order again.
    for (let start = totalsOf(job).processed ?? 0; start < rows.length; ) {
      // The status stays 'running', by which resumeImports finds the job again.
      if (context.background.isEnding) return;
      const portion = portionOf(rows, start, count, kind);
      const began = performance.now();
      await writeRows(context, job, portion);
      const rowTime = (performance.now() - began) / portion.length;
      // Aims at PORTION_TIME but at most doubles: 20 rows in 30 ms take 1.5 ms each, so 40 come
      // next, while 20 rows in 120 ms lead to 10. With a count of 0, a portion could be empty and
      // the loop would not advance.
      count = Math.max(1, Math.min(MOST_ROWS, 2 * count, Math.round(PORTION_TIME / rowTime)));
      start += portion.length;
      await rest();
    }
    await end(context, job, 'completed');
  } catch (error) {
    console.error(error);
    await end(context, job, 'failed');
  }
}

/** Writes some rows. If that fails, it tries each half alone, until only the rows that cause the error are left out. */
async function writeRows(context: ServerContext, job: Import, rows: readonly ImportRow[]): Promise<void> {
  const kind = kindOf(job.type);
  try {
    await writePortion(context, job, rows);
  } catch (error) {
    // Five rows become three and two. The half grows if the cut would split a record, so rows that
    // all belong to one record leave no others and are refused together. Retrying relies on inShop
    // keeping nothing of the failed attempt.
    const half = portionOf(rows, 0, Math.ceil(rows.length / 2), kind);
    const others = rows.slice(half.length);
    if (others.length > 0) {
      await writeRows(context, job, half);
      await writeRows(context, job, others);
      return;
    }
    console.error(error);
    const [field = ''] = kind.required;
    const findings = rows.map((): Finding => ({ outcome: 'refused', errors: { [field]: ['invalid'] } }));
    // The failed attempt saved no progress, so these rows are counted here. Otherwise a resumed
    // import would start too early.
    await inShop(context, job.tenantId, (shop) => noteProgress(shop.tx, job, rows, findings));
  }
}

async function writePortion(context: ServerContext, job: Import, rows: readonly ImportRow[]): Promise<void> {
  const place = await examinationOf(context, job);
  await inShop(
    context,
    job.tenantId,
    async (shop) => {
      const writer = new ImportWriter(shop, job);
      const findings = await kindOf(job.type).examine({ ...place, tx: shop.tx }, rows);
      // One after the other, because a row may update a customer that an earlier row of the
      // portion creates.
      for (const finding of findings) await finding.write?.(writer);
      await noteProgress(shop.tx, job, rows, findings);
      return writer;
    },
    (shop, { written }) => keepChanges(shop, job.id, written),
  );
}

async function noteProgress(
  tx: Transaction,
  { id }: Import,
  rows: readonly ImportRow[],
  findings: readonly Finding[],
): Promise<void> {
  const stored = (await tx.first(sql`SELECT * FROM ${imports} WHERE id = ${id}`, imports))!;
  const known = totalsOf(stored);
  const count = (outcome: Finding['outcome']) =>
    findings.filter((finding) => finding.outcome === outcome).length;
  const totals = {
    ...known,
    processed: (known.processed ?? 0) + rows.length,
    created: (known.created ?? 0) + count('created'),
    updated: (known.updated ?? 0) + count('updated'),
    skipped: (known.skipped ?? 0) + count('skipped'),
    errors: (known.errors ?? 0) + count('refused'),
  };
  // Findings are matched to rows by index, so examine must return one for each row, in the same
  // order.
  const refusals = findings.flatMap(({ outcome, errors = {} }, index) =>
    outcome === 'refused' ? [{ importId: id, line: rows[index]!.line, errors: JSON.stringify(errors) }] : [],
  );
  await tx.batch([
    update(imports, { totals: JSON.stringify(totals) }, sql`id = ${id}`),
    ...upsertAll(importRefusals, refusals),
  ]);
}

async function end(context: ServerContext, job: Import, status: 'completed' | 'failed'): Promise<void> {
  const { database, now } = context;
  const { tenantId, userId, fileName: file } = job;
  // Only a running import can end, so an error after 'completed' is saved does not turn it into a
  // failed one.
  if (!(await moveOn(context, job, ['running'], { status, finishedAt: now() }))) return;
  await tellDevices(context, tenantId);
  const { created = 0, updated = 0, errors = 0 } = totalsOf(await readImport(context, tenantId, job.id));
  const place = { tx: database, tenantId, now: now() };
  const staff = await staffConcernedBy(place, 'import_finished');
  await notify(
    place,
    staff.filter(({ user }) => user.id === userId),
    {
      event: 'import_finished',
      subject: job.id,
      title: status === 'completed' ? importFinished : importStopped,
      body: importResult,
      values: { file, done: created + updated, errors },
      link: { type: 'import', id: job.id },
    },
  );
}
