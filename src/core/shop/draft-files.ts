import { isJsonObject } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import { oneByOne } from '#core/data/one-by-one.ts';
import type { Seal } from '#core/files/seal.ts';
import type { FileStore } from '#platform/file-store.ts';

/** Bytes by file name. */
type NamedBytes = ReadonlyMap<string, Uint8Array>;

/** Takes the place of bytes in a draft's JSON. */
interface StoredBytes {
  readonly sealedFile: string;
}

/** The photos of one draft: a sealed file for each, in a folder of its own. */
export class DraftFiles {
  readonly #files: FileStore;
  readonly #seal: Seal;
  readonly #folder: string;
  readonly #inTurn = oneByOne();
  readonly #names = new WeakMap<Uint8Array, string>();
  /** The files in the folder; undefined until it has been read. */
  #there: Set<string> | undefined;

  constructor(files: FileStore, seal: Seal, folder: string) {
    this.#files = files;
    this.#seal = seal;
    this.#folder = folder;
  }

  /** Splits a form into JSON and the bytes that are stored in files. */
  takeOut(form: object): { json: string; photos: NamedBytes } {
    const photos = new Map<string, Uint8Array>();
    const json = JSON.stringify(form, (_, value) => {
      if (!(value instanceof Uint8Array)) return value;
      const sealedFile = this.#names.get(value) ?? newId();
      this.#names.set(value, sealedFile);
      photos.set(sealedFile, value);
      return { sealedFile } satisfies StoredBytes;
    });
    return { json, photos };
  }

  /** Puts the bytes back into a stored form, except for lost files. */
  async putBack(stored: unknown): Promise<{ form: unknown; photos: NamedBytes }> {
    const photos = new Map<string, Uint8Array>();
    /** Files that appear several times in the form are opened once. */
    const opened = new Map<string, Promise<Uint8Array | undefined>>();
    const open = (name: string) => {
      const opening = opened.get(name) ?? this.#open(name, photos);
      opened.set(name, opening);
      return opening;
    };
    const whole = async (value: unknown): Promise<unknown> => {
      if (Array.isArray(value)) return Promise.all(value.map(whole));
      if (!isJsonObject(value)) return value;
      if (typeof value.sealedFile === 'string') return open(value.sealedFile);
      const fields = Object.entries(value).map(async ([name, field]) => [name, await whole(field)]);
      return Object.fromEntries(await Promise.all(fields));
    };
    return { form: await whole(stored), photos };
  }

  async #open(name: string, photos: Map<string, Uint8Array>): Promise<Uint8Array | undefined> {
    const sealed = await this.#files.read(`${this.#folder}/${name}`);
    const bytes = sealed && (await this.#seal.open(sealed));
    if (!bytes) return undefined;
    this.#names.set(bytes, name);
    photos.set(name, bytes);
    return bytes;
  }

  /** Writes the photos that are not in the folder yet. */
  keep(photos: NamedBytes): Promise<void> {
    return this.#inTurn(async () => {
      const there = await this.#list();
      for (const [name, bytes] of photos) {
        if (there.has(name)) continue;
        await this.#files.write(`${this.#folder}/${name}`, await this.#seal.close(bytes));
        there.add(name);
      }
    });
  }

  /** Deletes all other photos, including those left by a crash. */
  dropOthers(photos: NamedBytes): Promise<void> {
    return this.#inTurn(async () => {
      const there = await this.#list();
      for (const name of there) {
        if (photos.has(name)) continue;
        await this.#files.delete(`${this.#folder}/${name}`);
        there.delete(name);
      }
    });
  }

  async #list(): Promise<Set<string>> {
    if (this.#there) return this.#there;
    const files = await this.#files.list(this.#folder);
    this.#there = new Set(files.map(({ name }) => name.slice(this.#folder.length + 1)));
    return this.#there;
  }
}
