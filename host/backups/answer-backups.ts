import { lstat, mkdir, readdir, rm, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, dirname, isAbsolute, join } from 'node:path';
import { HOUR } from '#core/time/durations.ts';
import type { StoredBackup } from '#platform/backup-folders.ts';
import { renameOver, syncFolder, writeThrough } from '../data-folder.ts';
import { sendFile } from '../files.ts';
import { browse } from './browse.ts';

/**
 * Outside the app's own folder, the page can only reach files with such a name, and can only write files that begin with these
 * bytes.
 */
const backupName = /^tolvan-ix-[\w-]+\.tvxbackup$/;
const magic = Buffer.from('TVXB');
const draftName = /^tolvan-ix-[\w-]+\.tvxbackup\.tmp$/;
/** A draft that has not grown for this long was abandoned, whatever time zone the drive uses. */
const FORSAKEN_MS = 12 * HOUR;

/** The folder is missing, full or not open to the app, or the name is not that of a backup. */
class Unreachable extends Error {}
class Exists extends Error {}

/**
 * Manages the backups in `?folder=`, or in the app's own folder: lists them, and stores a new one as `&name=`. Reads or
 * deletes the one at `?path=`, and lists folders for `?browse=`.
 */
export async function answerBackups(
  dataFolder: string,
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const folder = query.get('folder') ?? join(dataFolder, 'backups');
  const path = query.get('path');
  try {
    if (query.has('browse')) json(response, await browse(query.get('browse') ?? ''));
    else if (request.method === 'PUT') {
      if (!query.has('folder')) await mkdir(folder, { recursive: true, mode: 0o700 });
      const written = checked(join(folder, query.get('name') ?? ''));
      await removeForsakenDrafts(folder).catch(() => {});
      await writeNew(written, request);
      response.writeHead(200, { 'content-type': 'text/plain; charset=utf-8' }).end(written);
    } else if (path === null) json(response, await backupsIn(folder, query.has('folder')));
    else if (request.method === 'DELETE') {
      await rm(checked(path));
      response.writeHead(204).end();
    } else await sendFile(checked(path), (await stat(path)).size, response);
  } catch (error) {
    if (response.headersSent || !isExpected(error)) throw error;
    const status = error instanceof Exists ? 409 : 422;
    response.writeHead(status, { 'content-type': 'text/plain; charset=utf-8' }).end(error.message);
  }
}

/** Errors of the file system have a code. */
const isExpected = (error: unknown): error is Error =>
  error instanceof Unreachable || error instanceof Exists || (error instanceof Error && 'code' in error);

function checked(path: string): string {
  if (isAbsolute(path) && backupName.test(basename(path))) return path;
  throw new Unreachable(`Not the name of a backup: ${path}`);
}

/** Creating the draft reserves the name, as other devices may write to the same folder. */
async function writeNew(path: string, content: IncomingMessage): Promise<void> {
  const draft = `${path}.tmp`;
  let isOurs = false;
  async function* backup(): AsyncGenerator<Uint8Array> {
    isOurs = true;
    if (await stat(path).catch(() => undefined)) throw new Exists(path);
    let isFirst = true;
    for await (const piece of content) {
      if (isFirst && !magic.equals(piece.subarray(0, magic.length))) throw new Unreachable('Not a backup');
      isFirst = false;
      yield piece;
    }
  }
  try {
    await writeThrough(draft, backup());
    await renameOver(draft, path);
  } catch (error) {
    if (isOurs) await rm(draft, { force: true }).catch(() => {});
    throw (error as NodeJS.ErrnoException).code === 'EEXIST' ? new Exists(path) : error;
  }
  // Some drives cannot do this, but the file is there.
  await syncFolder(dirname(path)).catch(() => {});
}

/** A power cut leaves drafts behind, which are as large as the backups themselves. */
async function removeForsakenDrafts(folder: string): Promise<void> {
  for (const name of (await readdir(folder)).filter((name) => draftName.test(name))) {
    const path = join(folder, name);
    if (Date.now() - (await lstat(path)).mtimeMs > FORSAKEN_MS) await rm(path);
  }
}

async function backupsIn(folder: string, mustExist: boolean): Promise<StoredBackup[]> {
  const entries = await readdir(folder, { withFileTypes: true }).catch((error) => {
    if (mustExist) throw error;
    return [];
  });
  const files = entries.filter((entry) => entry.isFile() && backupName.test(entry.name));
  return Promise.all(
    files.map(async ({ name }) => {
      const path = join(folder, name);
      const { size, mtimeMs: modified } = await stat(path);
      return { path, name, size, modified };
    }),
  );
}

function json(response: ServerResponse, value: unknown): void {
  response.writeHead(200, { 'content-type': 'application/json' }).end(JSON.stringify(value));
}
