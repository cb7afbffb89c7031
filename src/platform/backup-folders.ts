/** A backup that lies in a folder of this device. */
export interface StoredBackup {
  readonly path: string;
  readonly name: string;
  readonly size: number;
  /** In milliseconds since the epoch. */
  readonly modified: number;
}

/** A folder as a picker shows it. */
export interface FolderView {
  /** Undefined for the list of places to start from: drives and the user's own folders. */
  readonly path?: string;
  /** The parent folder. At the top it is undefined, and the list of places comes next. */
  readonly parent?: string;
  readonly folders: readonly { readonly name: string; readonly path: string }[];
}

/**
 * The folders with backups: the app's own if none is named, or one that the user chose, such as on a USB drive. Only backups
 * can be read, written or deleted there.
 */
export interface BackupFolders {
  /** Throws a `BackupFolderError` if the folder is missing. */
  list(folder?: string): Promise<readonly StoredBackup[]>;
  /** Writes the whole file or nothing, and returns its path. Throws a `BackupExistsError` if the name is taken. */
  write(folder: string | undefined, name: string, content: Blob): Promise<string>;
  read(path: string): Promise<Blob>;
  delete(path: string): Promise<void>;
  /** Lists the folders inside a folder, for a folder picker. */
  browse(folder?: string): Promise<FolderView>;
}

/** The folder is missing, full, or not open to the app. */
export class BackupFolderError extends Error {
  override name = 'BackupFolderError';
}

export class BackupExistsError extends Error {
  override name = 'BackupExistsError';
}

const OWN_FOLDER = '/app/backups';

/** Folders in memory. Apart from the app's own, only the `chosen` ones exist. */
export function memoryBackupFolders(chosen: readonly string[] = [], now = Date.now): BackupFolders {
  const files = new Map<string, { content: Blob; modified: number }>();
  const open = (folder = OWN_FOLDER): string => {
    if (folder !== OWN_FOLDER && !chosen.includes(folder)) throw new BackupFolderError(folder);
    return folder;
  };
  return {
    async list(folder) {
      const start = `${open(folder)}/`;
      return [...files]
        .filter(([path]) => path.startsWith(start))
        .map(([path, { content, modified }]) => ({
          path,
          name: path.slice(start.length),
          size: content.size,
          modified,
        }));
    },
    async write(folder, name, content) {
      const path = `${open(folder)}/${name}`;
      if (files.has(path)) throw new BackupExistsError(path);
      files.set(path, { content, modified: now() });
      return path;
    },
    async read(path) {
      const file = files.get(path);
      if (!file) throw new BackupFolderError(path);
      return file.content;
    },
    delete: async (path) => void files.delete(path),
    browse: async () => ({ folders: chosen.map((path) => ({ name: path, path })) }),
  };
}
