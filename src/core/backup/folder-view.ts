import { backupFoldersProvider } from '#core/device/capabilities.ts';
import { family, live } from '#core/providers/index.ts';

/**
 * The contents of a folder, for a folder picker. Without a folder, the drives and usual places to start from.
 *
 *     const { path, parent, folders } = useWatch(folderViewProvider(opened)).data ?? nothingYet;
 */
export const folderViewProvider = family((folder: string | undefined) =>
  live('folderView', (ref) => ref.watch(backupFoldersProvider).browse(folder)),
);
