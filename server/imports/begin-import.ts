/*
 * Turns an uploaded file into a stored import whose columns are still to be mapped to fields.
 * beginImport reads the file, clears away what the same member had left open, stores the table and
 * then inserts the row with status `mapping`. discard is the way out of an import: it changes the
 * status through moveOn, and the result decides whether the file goes too.
 */
import { createHash } from 'node:crypto';
import type { ImportEncoding, ImportType } from '#core/codes/imports.ts';
import { newId } from '#core/data/new-id.ts';
import { insert } from '#core/db/write.ts';
import type { Member } from '../accounts/member.ts';
import type { ServerContext } from '../context.ts';
import { nameOf } from '../files/file-addresses.ts';
import { Refusal } from '../http/refusal.ts';
import { imports } from '../store/server-tables.ts';
import { readImportFile } from './file/read-file.ts';
import { type ImportTable, UnusableFile } from './file/table.ts';
import {
  type Import,
  keepTable,
  lastMapping,
  listImports,
  moveOn,
  sameFileImportedAt,
  unfinishedStatuses,
} from './import-jobs.ts';
import { fieldsFor, kindOf } from './kinds.ts';
import { proposeMapping } from './propose-mapping.ts';
import { fileFaults } from './texts.ts';

interface ChosenFile {
  readonly type: ImportType;
  readonly file: File;
  /** The text encoding, if the user chose one. */
  readonly encoding: ImportEncoding | undefined;
}

/** Reads a file and proposes a field for each of its columns. Returns the id of the new import. */
export async function beginImport(
  context: ServerContext,
  member: Member,
  { type, file, encoding: chosen }: ChosenFile,
): Promise<string> {
  const { database, now } = context;
  const { tenantId, userId, deviceId } = member;
  const bytes = new Uint8Array(await file.arrayBuffer());
  // Workbooks come without an encoding and text files without unread sheets, hence the defaults.
  // Reading comes before the loop below, so a file that is refused leaves the member's earlier
  // import in place.
  const { encoding = null, unreadSheets = [], ...table } = await readOrRefuse(bytes, chosen);
  // A new file replaces the one that this member had not imported yet.
  for (const job of await listImports(context, tenantId)) {
    // Imports of other members of the tenant stay.
    if (job.userId === userId) await discard(context, job);
  }
  const known = await lastMapping(context, { tenantId, type });
  const id = newId(now());
  // Covers the bytes but not the name, so a renamed copy has the same hash. The search for the
  // same hash runs before the insert and cannot find this import itself.
  const fileHash = createHash('sha256').update(bytes).digest('hex');
  // Finished before the insert, so that no row appears while its table is still being stored.
  await keepTable(context, { id, tenantId }, table);
  await database.run(
    insert(imports, {
      id,
      tenantId,
      userId,
      deviceId,
      type,
      encoding,
      status: 'mapping',
      fileName: file.name.slice(0, 200),
      fileHash,
      sameFileAt: await sameFileImportedAt(context, { tenantId, type, fileHash }),
      headers: JSON.stringify(
        table.header.map((name, place) => ({ name, samples: samplesOf(table, place) })),
      ),
      unreadSheets: JSON.stringify(unreadSheets),
      mapping: JSON.stringify(proposeMapping(table.header, fieldsFor(type, member), type, known)),
      strategy: kindOf(type).strategies[0]!,
      createdAt: now(),
    }),
  );
  return id;
}

/** Deletes an import that has not written anything. */
export async function discard(context: ServerContext, job: Import): Promise<void> {
  const over = { status: 'cancelled', finishedAt: context.now() } as const;
  // `validating` is added so that an import can also be cancelled while checkImport is at work on
  // it.
  const isOpen = await moveOn(context, job, [...unfinishedStatuses, 'validating'], over);
  if (isOpen) await context.files.delete(nameOf(job));
}

async function readOrRefuse(...file: Parameters<typeof readImportFile>) {
  try {
    return await readImportFile(...file);
  } catch (error) {
    if (!(error instanceof UnusableFile)) throw error;
    const { fault } = error;
    // A fault `too_many_rows` gives status 422 and the code `import_file_too_many_rows`.
    throw new Refusal(fault === 'too_large' ? 413 : 422, `import_file_${fault}`, {
      detail: fileFaults[fault],
    });
  }
}

/** How many example cells are shown for each column. */
const SAMPLES = 3;

/** The first cells of a column that are not empty. */
function samplesOf({ rows }: ImportTable, place: number): string[] {
  const samples: string[] = [];
  for (const { cells } of rows) {
    if (samples.length === SAMPLES) break;
    // Empty cells do not count: a column of "", "Ali", "" and "Zoé" gives two samples, after a
    // search through all rows.
    if (cells[place]) samples.push(cells[place].slice(0, 80));
  }
  return samples;
}
