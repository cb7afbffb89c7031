/*
 * Reads and changes the stored imports for the calls and the background work. An import is spread
 * over several places: its row, with totals, mapping, headers and preview as JSON text; the table
 * of its file in the file store; and the tables of its changes and refusals. `moveOn` guards
 * changes of status, `importObject` and `seesContents` decide what a member is shown, and `isKept`
 * sets the time limit for undoing. `forgetOldImports` clears the contents after that limit and
 * leaves the row.
 */
import type { ImportTotals, importStatuses } from '#core/codes/imports.ts';
import { isJsonObject, type JsonObject, readJson, readList, readObject } from '#core/data/json.ts';
import { isoText } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import { type PartialRow, pick, type Row } from '#core/db/table.ts';
import { update } from '#core/db/write.ts';
import { addDays, dayOf, startOfDay } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { type Member, may } from '../accounts/member.ts';
import type { ServerContext } from '../context.ts';
import { nameOf } from '../files/file-addresses.ts';
import { Refusal } from '../http/refusal.ts';
import { importChanges, importRefusals, imports } from '../store/server-tables.ts';
import type { ImportTable } from './file/table.ts';
import { fieldsFor, kindOf } from './kinds.ts';

export type Import = Row<typeof imports>;

/** How long an import can be undone and its refused rows downloaded. */
const LIFETIME = 7 * DAY;

/**
 * The steps in which the import waits for the member. While it is `validating` or `running` the
 * server works on it, so neither a new mapping nor the cleaning may touch it.
 */
export const unfinishedStatuses = [
  'pending',
  'mapping',
  'ready',
] as const satisfies readonly (typeof importStatuses)[number][];

/**
 * The cast checks nothing. Counts can be missing, as `{}` is stored when a mapping is sent, so
 * those who read them need a default.
 */
export function totalsOf({ totals }: Pick<Import, 'totals'>): ImportTotals {
  return readObject(totals) as ImportTotals;
}

/**
 * From the name of a column to the key of its field.
 */
export function mappingOf({ mapping }: Pick<Import, 'mapping'>): Readonly<Record<string, string>> {
  return readObject(mapping) as Readonly<Record<string, string>>;
}

export async function readImport(
  { database }: Pick<ServerContext, 'database'>,
  tenantId: string,
  id: string,
): Promise<Import> {
  // The shop is part of the condition, so the id of another shop's import is simply not found.
  const found = await database.first(
    sql`SELECT * FROM ${imports} WHERE id = ${id} AND tenant_id = ${tenantId}`,
    imports,
  );
  if (!found) throw new Refusal(404, 'not_found');
  return found;
}

/** The shop's imports, newest first. The app continues with the first unfinished one. */
export function listImports({ database }: ServerContext, tenantId: string): Promise<Import[]> {
  // The id settles the order of imports created in the same millisecond.
  return database.all(
    sql`SELECT * FROM ${imports} WHERE tenant_id = ${tenantId} ORDER BY created_at DESC, id DESC LIMIT 50`,
    imports,
  );
}

/** Changes an import's status, unless it has changed in the meantime. Returns whether it did. */
export async function moveOn(
  { database }: Pick<ServerContext, 'database'>,
  { id }: Pick<Import, 'id'>,
  from: readonly string[],
  changes: PartialRow<typeof imports>,
): Promise<boolean> {
  // Status check and change are one statement. If two requests want to go from `ready` to
  // `running`, the second finds no row with the old status, changes nothing and gets false.
  return (await database.run(update(imports, changes, sql`id = ${id} AND status IN ${from}`))) > 0;
}

/** An import as the app reads it. */
export function importObject(member: Member, job: Import, now: number): JsonObject {
  const { required, strategies } = kindOf(job.type);
  const totals = totalsOf(job);
  // Decides on the headers, the sheets left unread and the errors file, which all tell something
  // of the contents.
  const isShown = seesContents(member, job);
  return {
    id: job.id,
    type: job.type,
    status: job.status,
    encoding: job.encoding,
    headers: isShown ? readJson(job.headers) : [],
    unread_sheets: isShown ? readJson(job.unreadSheets) : [],
    fields: fieldsFor(job.type, member).map((key) => ({
      key,
      required: (required as readonly string[]).includes(key),
    })),
    strategies,
    mapping: mappingOf(job),
    duplicate_strategy: job.strategy,
    branch_id: job.branchId,
    totals,
    has_errors_file: isShown && isKept(job, now) && (totals.errors ?? 0) > 0,
    undo_available: mayUndo(job, now),
    options: job.type === 'parts' ? { update_quantities: job.updateQuantities } : {},
    same_file_imported_at: isoText(job.sameFileAt),
    finished_at: isoText(job.finishedAt),
  };
}

/** What a file of parts contained can be buying prices. Its author has seen them anyway. */
export function seesContents(member: Member, { userId, type }: Pick<Import, 'userId' | 'type'>): boolean {
  // One of three is enough: being the author, another type than parts, or the right to see buying
  // prices.
  return userId === member.userId || type !== 'parts' || may(member, 'parts.view_buy_price');
}

/**
 * An import that wrote nothing has nothing to undo, and one whose undo was already asked for does
 * not offer it again.
 */
export function mayUndo(job: Import, now: number): boolean {
  const { created = 0, updated = 0 } = totalsOf(job);
  return isKept(job, now) && job.undoneAt === null && created + updated > 0;
}

/** Whether the import has ended and can still be undone. */
function isKept({ status, finishedAt }: Import, now: number): boolean {
  // An import that ended on 3 March at 15:00 has its last day on 10 March, so it is kept until 11
  // March begins. Cancelled and undone imports are not kept in this sense.
  const isOver = status === 'completed' || status === 'failed';
  // The app names the last day, which counts to its end.
  return isOver && finishedAt !== null && startOfDay(addDays(dayOf(finishedAt + LIFETIME), 1)) > now;
}

/** The matched columns of the shop's last import of this type. */
export async function lastMapping(
  { database }: ServerContext,
  { tenantId, type }: Pick<Import, 'tenantId' | 'type'>,
): Promise<Readonly<Record<string, string>>> {
  // An undone import counts too, since its columns were matched all the same. Without an earlier
  // import the mapping is empty.
  const last = await database.first(
    sql`SELECT mapping FROM ${imports} WHERE tenant_id = ${tenantId} AND type = ${type}
          AND status IN ('completed', 'failed', 'undone') ORDER BY finished_at DESC LIMIT 1`,
    pick(imports, 'mapping'),
  );
  return last ? mappingOf(last) : {};
}

/** When the shop last imported the same file, if ever. */
export async function sameFileImportedAt(
  { database }: ServerContext,
  { tenantId, type, fileHash }: Pick<Import, 'tenantId' | 'type' | 'fileHash'>,
): Promise<number | null> {
  // `max` gives one row even if nothing matches, with null in it. Only completed imports count:
  // after an undo the same file is no repetition.
  const earlier = await database.first(
    sql`SELECT max(finished_at) AS finished_at FROM ${imports}
        WHERE tenant_id = ${tenantId} AND type = ${type} AND file_hash = ${fileHash} AND status = 'completed'`,
    pick(imports, 'finishedAt'),
  );
  return earlier?.finishedAt ?? null;
}

/**
 * Stores the table as JSON under the name that `readTable` derives from the same job.
 */
export async function keepTable(
  { files }: ServerContext,
  job: Pick<Import, 'id' | 'tenantId'>,
  table: ImportTable,
) {
  await files.write(nameOf(job), new TextEncoder().encode(JSON.stringify(table)));
}

export async function readTable({ files }: ServerContext, job: Import): Promise<ImportTable> {
  const bytes = await files.read(nameOf(job));
  // A deleted file gives no bytes and so no object, which ends in the 404. The shape of the table
  // itself is not checked.
  const table = bytes && readJson(new TextDecoder().decode(bytes));
  if (!isJsonObject(table)) throw new Refusal(404, 'not_found');
  return table as unknown as ImportTable;
}

/** Deletes what imported files contained once it is no longer needed. */
export async function forgetOldImports({ database, files, now }: ServerContext): Promise<void> {
  // Headers of `[]` mark an import as cleared, so it is not found twice. An unfinished one has no
  // end and counts from its creation. The additional `DAY` makes up for `isKept`, which lets the
  // last day run to its end.
  const old = await database.all(
    sql`SELECT * FROM ${imports} WHERE headers <> '[]' AND status NOT IN ('validating', 'running')
          AND coalesce(finished_at, created_at) < ${now() - LIFETIME - DAY}`,
    imports,
  );
  for (const job of old) {
    // The file goes first. If the changes below fail, the headers are still there and the next
    // cleaning finds the import again.
    await files.delete(nameOf(job));
    // An import that nobody finished ends as cancelled, as it cannot go on without its table.
    const status = (unfinishedStatuses as readonly unknown[]).includes(job.status) ? 'cancelled' : job.status;
    await database.batch([
      sql`DELETE FROM ${importChanges} WHERE import_id = ${job.id}`,
      sql`DELETE FROM ${importRefusals} WHERE import_id = ${job.id}`,
      update(imports, { status, headers: '[]', preview: '[]' }, sql`id = ${job.id}`),
    ]);
  }
}

export function previewOf({ preview }: Import): readonly JsonObject[] {
  return readList(preview, (row) => (isJsonObject(row) ? row : undefined));
}
