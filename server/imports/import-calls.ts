/*
 * Answers the HTTP calls that take one import from upload to undo. Posting a file begins a job,
 * and the calls on its id then send the mapping, run the job, cancel it or undo it. The job's row
 * in the database is the state they share, so handlers read it anew instead of passing it between
 * requests. Checking, writing and undoing are handed to `background` without waiting: the app gets
 * an answer at once and learns the outcome by later calls. Mapping and run go through `moveOn`,
 * which lets a step happen only from the statuses named for it.
 */
import { type Context, Hono } from 'hono';
import { duplicateStrategies, type ImportType, importEncodings, importTypes } from '#core/codes/imports.ts';
import { readList } from '#core/data/json.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { mimeTypes } from '#core/export/export-format.ts';
import type { SheetLocale } from '#core/export/sheet.ts';
import { languageCodeOf } from '#core/l10n/text.ts';
import { type Member, requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop } from '../in-shop.ts';
import { workingBranch } from '../money/workplace.ts';
import { readZone } from '../rules/shop-zone.ts';
import { beginImport, discard } from './begin-import.ts';
import { checkImport } from './check-import.ts';
import { writeErrors, writeTemplate } from './import-files.ts';
import {
  type Import,
  importObject,
  listImports,
  mayUndo,
  moveOn,
  previewOf,
  readImport,
  seesContents,
  totalsOf,
  unfinishedStatuses,
} from './import-jobs.ts';
import { undoImport } from './journal/undo-import.ts';
import { fieldsFor, kindOf } from './kinds.ts';
import { runImport } from './run-import.ts';
import { columnsMissing, fileFaults, notNow, undoOver } from './texts.ts';

/** Imports a shop's existing lists: matches columns to fields, checks the rows, writes them, and can undo that. */
export function importCalls(context: ServerContext): Hono<MemberCall> {
  const { database, background, now } = context;

  // Reads the job of the id in the address. A colleague's unfinished import gets the same 404 as
  // an id that does not exist, so the answer does not tell that it is there.
  async function jobOf(c: Context<MemberCall>): Promise<Import> {
    const member = c.get('member');
    const job = await readImport(context, member.tenantId, c.req.param('id') ?? '');
    if (!isOpenTo(member, job)) throw new Refusal(404, 'not_found');
    return job;
  }

  // For the calls that hand out cells of the file. Here the refusal is a 403, since the member can
  // already know of the import from the list; only its contents are kept from them.
  async function contentsOf(c: Context<MemberCall>): Promise<Import> {
    const job = await jobOf(c);
    if (!seesContents(c.get('member'), job)) throw new Refusal(403, 'forbidden');
    return job;
  }

  /** Answers with the import as it stands now. */
  async function answer(c: Context<MemberCall>, { id }: Pick<Import, 'id'>) {
    // The row is read again because the caller's `job` is from before its own changes. After a
    // mapping is sent, for example, that object still has the old status.
    const member = c.get('member');
    const job = await readImport(context, member.tenantId, id);
    return c.json({ data: importObject(member, job, now()) });
  }

  // The language comes from the caller, as the calls take it from different places: the query for
  // a template, a header for the errors. The time zone is the shop's own.
  async function localeOf(c: Context<MemberCall>, language: string | undefined): Promise<SheetLocale> {
    const zone = await readZone({ tx: database, tenantId: c.get('member').tenantId });
    return { language: languageCodeOf(language), zone };
  }

  return new Hono<MemberCall>()
    .use('/imports/*', async (c, next) => {
      // In Hono this pattern matches `/imports` itself as well, so listing and uploading need the
      // right too.
      requireRights(c.get('member'), 'data.import');
      await next();
    })
    .get('/imports', async (c) => {
      const member = c.get('member');
      const jobs = await listImports(context, member.tenantId);
      const theirs = jobs.filter((job) => isOpenTo(member, job));
      return c.json({ data: theirs.map((job) => importObject(member, job, now())) });
    })
    .post('/imports', async (c) => {
      const member = c.get('member');
      const form = await c.req.formData();
      const type = typeIn(form.get('type'));
      const file = form.get('file');
      const chosen = form.get('encoding');
      // A form field that was not sent is null. That is fine for the encoding, which is optional,
      // but a missing file, or plain text in its place, is no `File` and is refused.
      if (!(file instanceof File) || (chosen !== null && !importEncodings.has(chosen))) {
        throw new Refusal(422, 'validation_failed', { detail: fileFaults.other_kind });
      }
      const id = await beginImport(context, member, { type, file, encoding: chosen ?? undefined });
      return answer(c, { id });
    })
    .get('/imports/templates/:type', async (c) => {
      const type = typeIn(c.req.param('type'));
      // Whatever else is asked for, or nothing at all, gives a spreadsheet.
      const format = c.req.query('format') === 'csv' ? 'csv' : 'xlsx';
      const locale = await localeOf(c, c.req.query('locale'));
      const bytes = await writeTemplate(type, fieldsFor(type, c.get('member')), format, locale);
      return c.body(bytes, 200, { 'content-type': mimeTypes[format] });
    })
    .get('/imports/:id', async (c) => answer(c, await jobOf(c)))
    .get('/imports/:id/preview', async (c) => c.json({ data: previewOf(await contentsOf(c)) }))
    .put('/imports/:id/mapping', async (c) => {
      const job = await jobOf(c);
      const body = await jsonBody(c);
      const kind = kindOf(job.type);
      const mapping = mappingIn(body.mapping, job, c.get('member'));
      const strategy = duplicateStrategies.read(body.duplicate_strategy);
      // `mappingIn` drops unknown columns and fields without a word, so a required field can get
      // lost there. Looking for the required fields only afterwards catches that too.
      if (kind.required.some((field) => !Object.values(mapping).includes(field))) {
        throw new Refusal(422, 'validation_failed', { detail: columnsMissing });
      }
      if (!kind.strategies.includes(strategy)) {
        throw new Refusal(422, 'validation_failed', { detail: 'duplicate_strategy' });
      }
      // The changes are put together before `moveOn` runs, so a refusal while the branch is looked
      // up leaves the import as it was. An import that is `ready` can be given another mapping:
      // totals and preview are emptied, because they belong to the earlier check. One that is
      // being checked or run is not among the statuses and ends in the 409 below.
      const isNext = await moveOn(context, job, unfinishedStatuses, {
        status: 'validating',
        mapping: JSON.stringify(mapping),
        strategy,
        branchId: await inShop(context, job.tenantId, (shop) => workingBranch(shop, c.get('member'), body)),
        updateQuantities: objectOf(body.options).update_quantities === true,
        totals: '{}',
        preview: '[]',
      });
      if (!isNext) throw new Refusal(409, 'import_not_open', { detail: notNow });
      // The check has to work with the mapping, strategy and branch just stored, and `job` still
      // holds the earlier ones.
      const asked = await jobOf(c);
      void background.add(checkImport(context, asked));
      return answer(c, job);
    })
    .post('/imports/:id/run', async (c) => {
      const job = await jobOf(c);
      // Only the number of rows outlives the check. With 2000 rows the run starts from `{ rows:
      // 2000, processed: 0 }`, and the counts of valid, wrong and repeated rows are gone.
      const totals = JSON.stringify({ rows: totalsOf(job).rows, processed: 0 });
      // The background work is added only by the request that moved the import on. A repeated
      // request that finds it running or completed is answered with the import as it stands, so
      // the app can ask again after a lost answer.
      if (await moveOn(context, job, ['ready'], { status: 'running', totals })) {
        const asked = await jobOf(c);
        void background.add(runImport(context, asked));
      } else if (job.status !== 'running' && job.status !== 'completed') {
        throw new Refusal(409, 'import_not_ready', { detail: notNow });
      }
      return answer(c, job);
    })
    .post('/imports/:id/cancel', async (c) => {
      const job = await jobOf(c);
      await discard(context, job);
      // Whether it worked is judged by the status stored afterwards, whatever `discard` met.
      const { status } = await jobOf(c);
      if (status !== 'cancelled') throw new Refusal(409, 'import_not_open', { detail: notNow });
      return answer(c, job);
    })
    .post('/imports/:id/undo', async (c) => {
      const job = await jobOf(c);
      // The time in `undoneAt` marks an undo that was asked for, while the status stays as it is
      // at this point. A request that finds the mark begins nothing and just gets the import.
      const isAsked = job.undoneAt !== null;
      if (!isAsked) {
        if (!mayUndo(job, now())) throw new Refusal(409, 'import_undo_unavailable', { detail: undoOver });
        await moveOn(context, job, ['completed', 'failed'], { undoneAt: now() });
        void background.add(undoImport(context, job));
      }
      return answer(c, job);
    })
    .get('/imports/:id/errors', async (c) => {
      const locale = await localeOf(c, c.req.header('accept-language'));
      const bytes = await writeErrors(context, await contentsOf(c), locale);
      return c.body(bytes, 200, { 'content-type': mimeTypes.xlsx });
    });
}

/**
 * An unfinished import is open to the member who began it only. Otherwise the app would offer to continue a
 * colleague's.
 */
function isOpenTo({ userId }: Member, job: Import): boolean {
  return job.userId === userId || job.finishedAt !== null;
}

/**
 * Narrows a value from a form or an address to a known type, and refuses others with a 422.
 */
function typeIn(type: unknown): ImportType {
  if (importTypes.has(type)) return type;
  throw new Refusal(422, 'validation_failed', { detail: 'type' });
}

/**
 * The chosen columns by name, limited to columns of the file and fields that the member may fill in. Each field takes
 * one column.
 */
function mappingIn(asked: unknown, { headers, type }: Import, member: Member): Record<string, string> {
  // `headers` is stored as JSON text, a list of objects with the column's name in each.
  const names = readList(headers, (header) => textOf(objectOf(header).name));
  const fields = fieldsFor(type, member);
  const byField = new Map<string, string>();
  // Keyed by field, so the last column wins: `{ Nom: 'name', Client: 'name' }` leaves `Client`
  // only. The result is turned round again, as a mapping is stored from column to field.
  for (const [name, field] of Object.entries(objectOf(asked))) {
    if (names.includes(name) && typeof field === 'string' && fields.includes(field)) byField.set(field, name);
  }
  return Object.fromEntries([...byField].map(([field, name]) => [name, field]));
}
