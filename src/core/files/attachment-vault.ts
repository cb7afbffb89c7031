import { fileStoreProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import type { FileStore } from '#platform/file-store.ts';
import { type Bytes, type Seal, sealProvider } from './seal.ts';

/** The file itself, or the small picture that stands for it in lists. */
export type AttachmentVariant = 'full' | 'thumb';

/**
 * Keeps the shop's photos and documents on this device, each sealed. Every shop has its own folder, which is deleted when
 * another shop takes over the device.
 */
export class AttachmentVault {
  readonly #files: FileStore;
  readonly #seal: Seal;

  constructor(files: FileStore, seal: Seal) {
    this.#files = files;
    this.#seal = seal;
  }

  /** Seals the bytes and replaces the old file. Returns the size on the disk. */
  async write(tenantId: string, id: string, variant: AttachmentVariant, bytes: Uint8Array): Promise<number> {
    const name = fileName(tenantId, id, variant);
    const sealed = await this.#seal.close(bytes);
    await this.#files.write(name, sealed);
    return sealed.length;
  }

  /** Undefined for a file that is missing, damaged or sealed with a lost key. Throws only if the device itself fails. */
  async read(tenantId: string, id: string, variant: AttachmentVariant): Promise<Bytes | undefined> {
    const sealed = await this.#files.read(fileName(tenantId, id, variant));
    return sealed && this.#seal.open(sealed);
  }

  /** The ids of all of the shop's files on this device, by variant. Asking for each one would take long. */
  async idsOf(tenantId: string): Promise<Record<AttachmentVariant, ReadonlySet<string>>> {
    const ids = { full: new Set<string>(), thumb: new Set<string>() };
    for (const { name } of await this.#files.list(folderOf(tenantId))) {
      const file = name.slice(name.lastIndexOf('/') + 1);
      if (file.endsWith(THUMB)) ids.thumb.add(file.slice(0, -THUMB.length));
      else ids.full.add(file);
    }
    return ids;
  }

  async delete(tenantId: string, id: string, variant: AttachmentVariant): Promise<void> {
    await this.#files.delete(fileName(tenantId, id, variant));
  }

  /** Deletes a file together with its small picture. */
  async erase(tenantId: string, id: string): Promise<void> {
    await this.delete(tenantId, id, 'thumb');
    await this.delete(tenantId, id, 'full');
  }
}

export const attachmentVaultProvider = service(
  'attachmentVault',
  (ref) => new AttachmentVault(ref.watch(fileStoreProvider), ref.watch(sealProvider)),
);

const THUMB = '_thumb';

function folderOf(tenantId: string): string {
  return `attachments/${checkedId(tenantId)}`;
}

function fileName(tenantId: string, id: string, variant: AttachmentVariant): string {
  return `${folderOf(tenantId)}/${checkedId(id)}${variant === 'thumb' ? THUMB : ''}`;
}

/** Ids also come from the server and from backups: one with a path in it could name another file. */
export const canNameFile = (id: string) => /^[\w-]+$/.test(id);

/** Checks an id that becomes part of a file name. */
export function checkedId(id: string): string {
  if (!canNameFile(id)) throw new RangeError(`Not an id that can name a file: ${id}`);
  return id;
}
