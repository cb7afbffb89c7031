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
  /** Nothing for the list of places where people keep files: drives, their own folders. */
  readonly path?: string;
  /** The folder around it; absent at the top, from where the places are next. */
  readonly parent?: string;
  readonly folders: readonly { readonly name: string; readonly path: string }[];
}

/**
 * The folders in which backups are kept: one that the user chose, such as that of a USB drive, or the app's own where no
 * folder is named. Nothing else than backups is read, written or deleted there.
 */
export interface BackupFolders {
  /** Fails with a `BackupFolderError` where the folder is missing. */
  list(folder?: string): Promise<readonly StoredBackup[]>;
  /** Writes a whole new file or nothing, and gives its path. Fails with a `BackupExistsError` where one has that name. */
  write(folder: string | undefined, name: string, content: Blob): Promise<string>;
  read(path: string): Promise<Blob>;
  delete(path: string): Promise<void>;
  /** What lies in a folder, to choose one. */
  browse(folder?: string): Promise<FolderView>;
}

/** The folder is missing, full or closed to the app. */
export class BackupFolderError extends Error {
  override name = 'BackupFolderError';
}

export class BackupExistsError extends Error {
  override name = 'BackupExistsError';
}

const OWN_FOLDER = '/app/backups';

/** Folders in memory, of which only these exist beside the app's own. */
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
