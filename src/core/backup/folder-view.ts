import { backupFoldersProvider } from '#core/device/capabilities.ts';
import { family, live } from '#core/providers/index.ts';

/**
 * What a picker of folders shows: what lies in one, or the drives and folders to begin with where none is named.
 *
 *     const { path, parent, folders } = useWatch(folderViewProvider(opened)).data ?? nothingYet;
 */
export const folderViewProvider = family((folder: string | undefined) =>
  live('folderView', (ref) => ref.watch(backupFoldersProvider).browse(folder)),
);
