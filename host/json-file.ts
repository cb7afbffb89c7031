import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { oneByOne } from '#core/data/one-by-one.ts';
import { type DataFolder, unlessHeld } from './data-folder.ts';

/** A file should contain JSON, but does not. */
export class DamagedFileError extends Error {
  override name = 'DamagedFileError';
}

/** A small JSON file, kept in memory and written as a whole, one change after another. */
export class JsonFile<T> {
  readonly #folder: DataFolder;
  readonly #name: string;
  #content: Promise<T | undefined> | undefined;
  readonly #inTurn = oneByOne();

  constructor(folder: DataFolder, name: string) {
    this.#folder = folder;
    this.#name = name;
  }

  /**
   * The contents after all changes that are under way. Undefined if there is no file. Throws if it cannot be read or is no
   * JSON.
   */
  read(): Promise<T | undefined> {
    return this.#inTurn(() => this.#read());
  }

  #read(): Promise<T | undefined> {
    this.#content ??= this.#load().catch((error) => {
      this.#content = undefined;
      throw error;
    });
    return this.#content;
  }

  change(next: (content: T | undefined) => T | Promise<T>): Promise<void> {
    return this.#inTurn(async () => {
      const content = await next(await this.#read());
      await this.#folder.replace(this.#name, JSON.stringify(content, null, 2));
      this.#content = Promise.resolve(content);
    });
  }

  async #load(): Promise<T | undefined> {
    try {
      return JSON.parse(await unlessHeld(() => readFile(join(this.#folder.path, this.#name), 'utf8')));
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
      // Without the parser's message, which would repeat some of the contents.
      throw error instanceof SyntaxError ? new DamagedFileError(`${this.#name} is damaged`) : error;
    }
  }
}
