/*
 * Takes a copy of the shop through its stages: have it prepared, download it, import it, and
 * record where the pull goes on. The database keeps the copy's id and whether its import has
 * begun, and the file store keeps the bytes, so a later call can pick up after a break. A damaged
 * file ends the attempt and clears both; other errors go to the caller and leave them in place.
 */
import type { FileStore } from '#platform/file-store.ts';
import type { PullContext } from '../pull/pull.ts';
import { pullCursorVersion, type SnapshotInfo } from '../sync-messages.ts';
import { writeStates } from '../sync-state.ts';
import { downloadSnapshot } from './download-snapshot.ts';
import { importSnapshot, SnapshotDamagedError } from './import-snapshot.ts';
import { forgetSnapshot, prepareSnapshot } from './prepare-snapshot.ts';
import { deleteSnapshotFiles, snapshotFile } from './snapshot-files.ts';
import type { SnapshotProgress } from './snapshot-progress.ts';

export interface SnapshotContext extends Omit<PullContext, 'loadSnapshot'> {
  readonly files: FileStore;
  readonly show: (progress: SnapshotProgress | undefined) => void;
}

/**
 * Copies the whole shop to this device in one file, from which the pull goes on. An interrupted copy continues where it
 * stopped. Returns whether the shop is here; otherwise the pull brings it page by page.
 */
export async function loadSnapshot(context: SnapshotContext): Promise<boolean> {
  const { show } = context;
  show({ phase: 'preparing', bytes: 0, rowCounts: {} });
  const info = await prepareSnapshot(context);
  if (!info) {
    show(undefined);
    return false;
  }
  try {
    await copy(context, info);
    return true;
  } catch (error) {
    if (!(error instanceof SnapshotDamagedError)) throw error;
    // The files go first: if the app closes in between, the stored id still leads to this copy,
    // which is then downloaded from the start.
    await deleteSnapshotFiles(context.files);
    await forgetSnapshot(context.database);
    show(undefined);
    return false;
  }
}

async function copy(context: SnapshotContext, info: SnapshotInfo): Promise<void> {
  const { database, files, clock, show } = context;
  const name = snapshotFile(info.snapshotId);
  // The file of this copy stays, as its length tells the download where to go on.
  await deleteSnapshotFiles(files, name);
  const { sizeBytes: total, rowCounts } = info;
  const progress = { total, rowCounts, downloadStartedAt: clock.now() };
  const bytes = await downloadSnapshot(context, info, name, (bytes) =>
    show({ ...progress, phase: 'downloading', bytes }),
  );
  show({ ...progress, phase: 'importing', bytes });
  await importSnapshot(context, name, pullCursorVersion(info.cursor));
  // Written together and after the last row: a cursor stored earlier would let the pull skip rows
  // that are not here yet. Clearing `snapshot_begun` keeps a later forgetSnapshot from deleting
  // the imported rows.
  await writeStates(database, {
    pull_cursor: info.cursor,
    snapshot_id: undefined,
    snapshot_begun: undefined,
  });
  await deleteSnapshotFiles(files);
  show({ ...progress, phase: 'done', bytes });
}
