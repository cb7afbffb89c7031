import { fromHex, toHex } from '#core/data/hex.ts';
import { isJsonObject, type JsonObject, readJson } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import type { Seal } from '#core/files/seal.ts';
import type { FileStore } from '#platform/file-store.ts';
import type { PreferencesStore } from '#platform/preferences-store.ts';
import { DraftFiles } from './draft-files.ts';

/** Keeps an unsaved form, sealed for this device, so that it survives closing the page. */
export interface DraftStore<T> {
  /** The draft, if there is one. A draft that is damaged, or whose form was saved after all, is deleted. */
  load(): Promise<T | undefined>;
  /** Prepares `save` in advance by sealing the draft and its photos: a page that is being closed has no time for that. */
  prepare(form: T): void;
  save(form: T): Promise<void>;
  remove(): Promise<void>;
  /** Another branch in which this member has left a draft. */
  elsewhere?(): Promise<string | undefined>;
}

export interface DraftFormat<T> {
  /** The form as JSON, without secrets. It may contain the bytes of photos. */
  encode(form: T): object;
  /** Gets the same JSON back. Lost photos are missing in it. */
  decode(stored: JsonObject): T;
  /** Whether the form was saved after all: the app may have closed before it could delete the draft. */
  isSaved?(read: Reader, form: T): Promise<boolean>;
}

/** The folder of the drafts' photos. */
export const draftFolder = 'drafts';

export interface DraftDevice {
  readonly read: Reader;
  readonly preferences: PreferencesStore;
  readonly files: FileStore;
  readonly seal: Seal;
}

export function draftStore<T extends object>(
  { read, preferences, files, seal }: DraftDevice,
  key: string,
  { encode, decode, isSaved }: DraftFormat<T>,
): DraftStore<T> {
  const draftFiles = new DraftFiles(files, seal, `${draftFolder}/${key}`);
  const prepared = new WeakMap<T, ReturnType<typeof sealForm>>();

  async function sealForm(form: T) {
    const { json, photos } = draftFiles.takeOut(encode(form));
    return { sealed: toHex(await seal.close(new TextEncoder().encode(json))), photos };
  }

  async function openText(stored: string): Promise<string | undefined> {
    // Earlier versions stored drafts unsealed.
    if (stored.startsWith('{')) return stored;
    const bytes = await seal.open(fromHex(stored));
    return bytes && new TextDecoder().decode(bytes);
  }

  function readForm(stored: JsonObject): T | undefined {
    try {
      return decode(stored);
    } catch {
      return undefined;
    }
  }

  async function remove(): Promise<void> {
    if (preferences.read(key) !== undefined) await preferences.delete(key);
    await draftFiles.dropOthers(new Map());
  }

  return {
    async load() {
      const stored = preferences.read(key);
      const draft = readJson(stored && (await openText(stored)));
      const { form, photos } = await draftFiles.putBack(draft);
      const left = isJsonObject(form) ? readForm(form) : undefined;
      if (!left || (await isSaved?.(read, left))) {
        await remove();
        return undefined;
      }
      // Deletes files left by a crash, without keeping the user waiting.
      draftFiles.dropOthers(photos).catch(() => {});
      return left;
    },

    prepare(form) {
      const sealing = sealForm(form);
      prepared.set(form, sealing);
      // If this fails, `save` fails as well and reports it.
      sealing.then(({ photos }) => draftFiles.keep(photos)).catch(() => {});
    },

    async save(form) {
      const { sealed, photos } = await (prepared.get(form) ?? sealForm(form));
      // The text is written first, in case the closing page gets no further.
      await preferences.write(key, sealed);
      await draftFiles.keep(photos);
      await draftFiles.dropOthers(photos);
    },

    remove,
  };
}
