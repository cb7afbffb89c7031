/*
 * Compares an opened archive with its own manifest, so that a restore starts writing only after
 * the check has passed. The manifest is read first because it supplies the names and SHA-256 sums
 * for the comparison. A failure on the way reaches the caller as a `corrupt` exception.
 */
import { createSHA256 } from 'hash-wasm';
import { canNameFile } from '#core/files/attachment-vault.ts';
import { readZip, type ZippedFile } from '#core/zip/read-zip.ts';
import { BackupException } from '../backup-exception.ts';
import type { OpenedArchive } from '../format/container.ts';
import { type BackupManifest, readManifest } from '../format/manifest.ts';

export interface CheckedArchive {
  readonly files: ReadonlyMap<string, ZippedFile>;
  readonly manifest: BackupManifest;
}

/**
 * Reads the whole archive once and compares it with its manifest. If anything is wrong, the app did not write it, or it has
 * changed since.
 */
export async function checkArchive(archive: OpenedArchive): Promise<CheckedArchive> {
  try {
    // Without `await` here, a rejection would bypass the `catch` and keep its original type.
    return await check(archive);
  } catch (error) {
    throw new BackupException('corrupt', String(error));
  }
}

async function check(archive: OpenedArchive): Promise<CheckedArchive> {
  const files = await readZip(archive);
  const manifest = readManifest(new TextDecoder().decode(await bytesOf(fileOf(files, 'manifest.json'))));
  // The restore later passes this id to the vault when it writes attachments.
  if (!canNameFile(manifest.tenantId)) throw new RangeError('no id of a shop');
  for (const [name, hash] of Object.entries(manifest.sha256)) {
    // Each file needs a fresh hash state, fed piece by piece without joining the content first.
    const sum = (await createSHA256()).init();
    for await (const piece of fileOf(files, name).content()) sum.update(piece);
    if (sum.digest('hex') !== hash) throw new RangeError(`${name}: changed`);
  }
  return { files, manifest };
}

function fileOf(files: CheckedArchive['files'], name: string): ZippedFile {
  const file = files.get(name);
  if (!file) throw new RangeError(`${name}: missing`);
  return file;
}

/**
 * The Blob joins the pieces in order; no pieces give an empty array.
 */
export async function bytesOf(file: ZippedFile): Promise<Uint8Array<ArrayBuffer>> {
  const pieces: Uint8Array<ArrayBuffer>[] = [];
  for await (const piece of file.content()) pieces.push(piece);
  return new Uint8Array(await new Blob(pieces).arrayBuffer());
}
