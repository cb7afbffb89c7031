import { createReadStream } from 'node:fs';
import { mkdir, open, readdir, rm, stat, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { dirname, join, relative, sep } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { DataFolder } from './data-folder.ts';

/** The page requested a file under a name that it may not use. */
export class FileNameError extends Error {
  override name = 'FileNameError';
}

/** Names that Windows reserves for devices, with any extension. */
const deviceName = /^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i;

/**
 * Checks a name such as `attachments/<shop>/<id>.full`. Its first part must have no dot: the files of the host and the shop
 * server are in the same folder, and all have one.
 */
export function checkFileName(name: string | null): string {
  const parts = name?.split('/') ?? [];
  const fits = parts.every(
    (part) => /^[\w-][\w .-]*$/.test(part) && !/[. ]$/.test(part) && !deviceName.test(part),
  );
  if (!name || !fits || parts[0]?.includes('.')) throw new FileNameError(`No file name of this app: ${name}`);
  return name;
}

/**
 * Reads, writes, deletes and lists the page's files: `?name=` for a file or folder, `?folder=` for what is in one. With
 * `&length=`, the contents are appended after that many bytes.
 */
export async function answerFiles(
  folder: DataFolder,
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  if (query.has('folder')) {
    response.setHeader('content-type', 'application/json');
    response.end(JSON.stringify(await filesIn(folder.path, checkFileName(query.get('folder')))));
    return;
  }
  const name = checkFileName(query.get('name'));
  const path = join(folder.path, name);
  if (request.method === 'PUT') await folder.replace(name, request);
  else if (request.method === 'DELETE') await rm(path, { recursive: true, force: true, maxRetries: 5 });
  else if (request.method === 'PATCH') {
    const fits = await append(path, request, Number(query.get('length')));
    response.writeHead(fits ? 204 : 416).end();
    return;
  } else return send(path, response);
  response.writeHead(204).end();
}

/** Returns whether the file had the expected length. Otherwise nothing is written. */
async function append(path: string, content: IncomingMessage, length: number): Promise<boolean> {
  await mkdir(dirname(path), { recursive: true });
  const file = await open(path, 'a', 0o600);
  try {
    if ((await file.stat()).size !== length) return false;
    await writeFile(file, content);
    await file.sync();
    return true;
  } finally {
    await file.close();
  }
}

async function send(path: string, response: ServerResponse): Promise<void> {
  const file = await stat(path).catch(() => undefined);
  if (!file?.isFile()) {
    response.writeHead(404).end();
    return;
  }
  await sendFile(path, file.size, response);
}

/** Files from customers or drives must never open as pages of this app. */
export async function sendFile(path: string, size: number, response: ServerResponse): Promise<void> {
  response.writeHead(200, {
    'content-type': 'application/octet-stream',
    'content-length': size,
    'x-content-type-options': 'nosniff',
    'cache-control': 'no-store',
  });
  await pipeline(createReadStream(path), response);
}

async function filesIn(root: string, folder: string): Promise<{ name: string; size: number }[]> {
  const entries = await readdir(join(root, folder), { recursive: true, withFileTypes: true }).catch(() => []);
  const files = entries.filter((entry) => entry.isFile());
  return Promise.all(
    files.map(async (entry) => {
      const path = join(entry.parentPath, entry.name);
      return { name: relative(root, path).replaceAll(sep, '/'), size: (await stat(path)).size };
    }),
  );
}
