import { fromHex, toHex } from '#core/data/hex.ts';
import { once } from '#core/data/once.ts';
import { fileStoreProvider, secureStoreProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import type { FileStore } from '#platform/file-store.ts';
import type { SecureStore } from '#platform/secure-store.ts';

/** The file itself, or the small picture that stands for it in lists. */
export type AttachmentVariant = 'full' | 'thumb';

export type Bytes = Uint8Array<ArrayBuffer>;

const KEY = 'tvx.attachments.aes_key.v1';
const NONCE_LENGTH = 12;
const TAG_LENGTH = 16;
/** What a file grows by when it is sealed. */
export const SEAL_LENGTH = NONCE_LENGTH + TAG_LENGTH;

/**
 * Keeps the shop's photos and documents on this device, each sealed with AES-256-GCM. A stored file is a nonce, the
 * ciphertext and its tag; the files of a shop lie in one folder, which goes when another shop takes the device.
 */
export class AttachmentVault {
  readonly #files: FileStore;
  readonly #secrets: SecureStore;
  readonly #key = once(() => this.#readOrMakeKey());

  constructor(files: FileStore, secrets: SecureStore) {
    this.#files = files;
    this.#secrets = secrets;
  }

  /** Seals the bytes in place of what was there. Returns how much room they take. */
  async write(tenantId: string, id: string, variant: AttachmentVariant, bytes: Uint8Array): Promise<number> {
    const name = fileName(tenantId, id, variant);
    const nonce = crypto.getRandomValues(new Uint8Array(NONCE_LENGTH));
    const key = await this.#key();
    const ciphertext = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: nonce }, key, bytes.slice());
    const sealed = new Uint8Array(NONCE_LENGTH + ciphertext.byteLength);
    sealed.set(nonce);
    sealed.set(new Uint8Array(ciphertext), NONCE_LENGTH);
    await this.#files.write(name, sealed);
    return sealed.length;
  }

  /** Nothing for a file that is missing, damaged or sealed with a lost key. Fails only when the device cannot tell. */
  async read(tenantId: string, id: string, variant: AttachmentVariant): Promise<Bytes | undefined> {
    const sealed = await this.#files.read(fileName(tenantId, id, variant));
    if (!sealed || sealed.length < SEAL_LENGTH) return undefined;
    const key = await this.#key();
    const iv = sealed.slice(0, NONCE_LENGTH);
    try {
      return new Uint8Array(
        await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed.slice(NONCE_LENGTH)),
      );
    } catch {
      return undefined;
    }
  }

  async delete(tenantId: string, id: string, variant: AttachmentVariant): Promise<void> {
    await this.#files.delete(fileName(tenantId, id, variant));
  }

  async #readOrMakeKey(): Promise<CryptoKey> {
    let hex = await this.#secrets.read(KEY);
    if (hex === undefined) {
      hex = toHex(crypto.getRandomValues(new Uint8Array(32)));
      await this.#secrets.write(KEY, hex);
    }
    return crypto.subtle.importKey('raw', fromHex(hex), 'AES-GCM', false, ['encrypt', 'decrypt']);
  }
}

export const attachmentVaultProvider = service(
  'attachmentVault',
  (ref) => new AttachmentVault(ref.watch(fileStoreProvider), ref.watch(secureStoreProvider)),
);

/** Ids come from the server too: one that could name another file than its own is refused. */
function fileName(tenantId: string, id: string, variant: AttachmentVariant): string {
  for (const part of [tenantId, id]) {
    if (!/^[\w-]+$/.test(part)) throw new RangeError(`Not an id that can name a file: ${part}`);
  }
  return `attachments/${tenantId}/${id}${variant === 'thumb' ? '_thumb' : ''}`;
}
