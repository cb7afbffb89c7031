/**
 * The app's own files on this device. A name is a path within the app's data folder, such as `attachments/<shop>/<id>.full`.
 * Names that lead out of it are refused.
 */
export interface FileStore {
  read(name: string): Promise<Uint8Array | undefined>;
  /** Replaces the whole file. If that fails, the old one stays as it was. */
  write(name: string, bytes: Uint8Array): Promise<void>;
  /**
   * Appends to a file, or creates it. Throws unless the file is `length` bytes long so far, so that no part can be missing or
   * repeated. After a crash, `list` tells how much of the last part was written.
   */
  append(name: string, bytes: Uint8Array, length: number): Promise<void>;
  /** Deletes a file, or a folder with everything in it. */
  delete(name: string): Promise<void>;
  list(folder: string): Promise<readonly { name: string; size: number }[]>;
}

/** The length of the file differs from the expected one. */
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
