/**
 * The app's own files on this device. A name is a path inside the app's data folder, such as
 * `attachments/<shop>/<id>.full`; anything that would lead out of it is refused.
 */
export interface FileStore {
  read(name: string): Promise<Uint8Array | undefined>;
  /** Replaces the whole file, or leaves the old one as it was. */
  write(name: string, bytes: Uint8Array): Promise<void>;
  /**
   * Adds to a file, or begins one. It must be `length` bytes long so far, or nothing is written: so no part is ever
   * missing or there twice. A crash can leave some of the last part; how much of it, `list` tells.
   */
  append(name: string, bytes: Uint8Array, length: number): Promise<void>;
  /** Deletes a file, or a folder with everything in it. */
  delete(name: string): Promise<void>;
  list(folder: string): Promise<readonly { name: string; size: number }[]>;
}

/** The file is not as long as it should be. */
export class FileLengthError extends Error {
  override name = 'FileLengthError';
}

export function memoryFileStore(): FileStore {
  const files = new Map<string, Uint8Array>();
  return {
    read: async (name) => files.get(name),
    write: async (name, bytes) => void files.set(name, bytes.slice()),
    append: async (name, bytes, length) => {
      const before = files.get(name) ?? new Uint8Array();
      if (before.length !== length) throw new FileLengthError();
      const after = new Uint8Array(length + bytes.length);
      after.set(before);
      after.set(bytes, length);
      files.set(name, after);
    },
    delete: async (name) => {
      for (const file of files.keys()) {
        if (file === name || file.startsWith(`${name}/`)) files.delete(file);
      }
    },
    list: async (folder) =>
      [...files]
        .filter(([name]) => name.startsWith(`${folder}/`))
        .map(([name, bytes]) => ({ name, size: bytes.length })),
  };
}
