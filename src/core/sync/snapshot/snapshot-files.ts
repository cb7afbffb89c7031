import { checkedId } from '#core/files/attachment-vault.ts';
import type { FileStore } from '#platform/file-store.ts';

const FOLDER = 'snapshots';

/** Where a copy of the shop is kept until all of it is in the database. */
export function snapshotFile(snapshotId: string): string {
  return `${FOLDER}/sync-snapshot-${checkedId(snapshotId)}.ndjson.gz`;
}

/** Deletes copies that are no longer needed: each holds the whole shop, unencrypted. */
export async function deleteSnapshotFiles(files: FileStore, except?: string): Promise<void> {
  for (const { name } of await files.list(FOLDER)) if (name !== except) await files.delete(name);
}
