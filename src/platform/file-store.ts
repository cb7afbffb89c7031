/**
 * The app's own files on this device. A name is a path inside the app's data folder, such as
 * `attachments/<shop>/<id>.full`; anything that would lead out of it is refused.
 */
export interface FileStore {
  read(name: string): Promise<Uint8Array | undefined>;
  /** Replaces the whole file, or leaves the old one as it was. */
  write(name: string, bytes: Uint8Array): Promise<void>;
  /** Deletes a file, or a folder with everything in it. */
  delete(name: string): Promise<void>;
  list(folder: string): Promise<readonly { name: string; size: number }[]>;
}

export function memoryFileStore(): FileStore {
  const files = new Map<string, Uint8Array>();
  return {
    read: async (name) => files.get(name),
    write: async (name, bytes) => void files.set(name, bytes.slice()),
    delete: async (name) => {
      for (const file of [...files.keys()]) {
        if (file === name || file.startsWith(`${name}/`)) files.delete(file);
      }
    },
    list: async (folder) =>
      [...files]
        .filter(([name]) => name.startsWith(`${folder}/`))
        .map(([name, bytes]) => ({ name, size: bytes.length })),
  };
}
