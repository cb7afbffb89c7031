import { fromHex, toHex } from '#core/data/hex.ts';
import { isJsonObject, type JsonObject, readJson } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import type { Seal } from '#core/files/seal.ts';
import type { FileStore } from '#platform/file-store.ts';
import type { PreferencesStore } from '#platform/preferences-store.ts';
import { DraftFiles } from './draft-files.ts';

/** Where a form that was not saved yet outlives the page, sealed for this device. */
export interface DraftStore<T> {
  /** What was left, if anything. A draft that is damaged, or was saved after all, is thrown away. */
  load(): Promise<T | undefined>;
  /** Seals what `save` is going to write, and keeps its photos: a page that is being left has no time for that. */
  prepare(form: T): void;
  save(form: T): Promise<void>;
  remove(): Promise<void>;
  /** Another branch in which its author has left one. */
  elsewhere?(): Promise<string | undefined>;
}

export interface DraftFormat<T> {
  /** As JSON, in which the bytes of photos may stand too, but no secret. */
  encode(form: T): object;
  /** Gets the same back; bytes that were lost are missing. */
  decode(stored: JsonObject): T;
  /** Whether it was saved after all: the app can end before its draft is gone. */
  isSaved?(read: Reader, form: T): Promise<boolean>;
}

/** Where their photos are. */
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
    // Earlier versions left their drafts open.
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
      // Nobody has to wait until what a crash has left behind is gone.
      draftFiles.dropOthers(photos).catch(() => {});
      return left;
    },

    prepare(form) {
      const sealing = sealForm(form);
      prepared.set(form, sealing);
      // What fails here fails again, and is told, when the form is saved.
      sealing.then(({ photos }) => draftFiles.keep(photos)).catch(() => {});
    },

    async save(form) {
      const { sealed, photos } = await (prepared.get(form) ?? sealForm(form));
      // What was typed goes first: a page that is being left gets no further.
      await preferences.write(key, sealed);
      await draftFiles.keep(photos);
      await draftFiles.dropOthers(photos);
    },

    remove,
  };
}
