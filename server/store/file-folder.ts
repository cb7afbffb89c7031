import { randomBytes, randomUUID } from 'node:crypto';
import { open, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { joinBytes } from '#core/data/join-bytes.ts';
import { type FileStore, memoryFileStore } from '#platform/file-store.ts';
import { replaceFile, replacerIn } from '../../host/data-folder.ts';

/** Stores the files that devices upload, and those that the server makes. */
export interface UploadedFiles extends Pick<FileStore, 'read' | 'write' | 'delete'> {
  /** Writes a file that need not fit into the memory. If that fails, the old one stays as it was. */
  writePieces(name: string, pieces: AsyncIterable<Uint8Array>): Promise<void>;
  /** The content of a file piece by piece; undefined if there is none. */
  open(name: string): Promise<ReadableStream<Uint8Array> | undefined>;
}

export async function openFileFolder(folder: string): Promise<UploadedFiles> {
  const replace = await replacerIn(folder);
  return {
    read: (name) => readIfThere(join(folder, name)),
    write: replace,
    writePieces: replace,
    async open(name) {
      const file = await ifThere(open(join(folder, name)));
      return file && (Readable.toWeb(file.createReadStream()) as ReadableStream<Uint8Array>);
    },
    delete: (name) => rm(join(folder, name), { force: true, recursive: true }),
  };
}

/** Keeps everything in memory, for tests. */
export function memoryFiles(): UploadedFiles {
  const store = memoryFileStore();
  return {
    ...store,
    async writePieces(name, pieces) {
      const all: Uint8Array[] = [];
      for await (const piece of pieces) all.push(piece);
      await store.write(name, joinBytes(all));
    },
    async open(name) {
      const bytes = await store.read(name);
      return bytes && new Blob([bytes.slice()]).stream();
    },
  };
}

/** The key that encrypts what must stay secret even if somebody copies the database. */
export async function readOrMakeKey(path: string): Promise<Uint8Array> {
  const stored = await readIfThere(path);
  if (stored) return stored;
  const key = randomBytes(32);
  await replaceFile(path, `${path}.${randomUUID()}`, key);
  return key;
}

function readIfThere(path: string): Promise<Uint8Array | undefined> {
  return ifThere(readFile(path));
}

async function ifThere<T>(found: Promise<T>): Promise<T | undefined> {
  try {
    return await found;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
    throw error;
  }
}
