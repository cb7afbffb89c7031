import { partsOf } from '#core/api/answer-parts.ts';
import { ApiError, notFromServer } from '#core/api/api-error.ts';
import { joinBytes } from '#core/data/join-bytes.ts';
import { OtherShopDataError } from '../shop-database.ts';
import type { SnapshotInfo } from '../sync-messages.ts';
import type { SnapshotContext } from './load-snapshot.ts';

/** How much is written at a time. If the app is closed, at most this much is lost. */
const PART = 512 * 1024;

/** Downloads the rest of the file, or all of it. Returns its length. */
export async function downloadSnapshot(
  { api, files, isOver }: SnapshotContext,
  { snapshotId, sizeBytes }: SnapshotInfo,
  name: string,
  show: (bytes: number) => void,
): Promise<number> {
  const [folder = ''] = name.split('/');
  let length = (await files.list(folder)).find((file) => file.name === name)?.size ?? 0;
  show(length);
  if (length === sizeBytes) return length;
  const answer = await api.downloadSnapshot(snapshotId, length).catch(async (error: unknown) => {
    if (!(error instanceof ApiError) || error.status !== 416) throw error;
    // The file is shorter than what this device has, so that cannot be part of it: start again.
    return api.downloadSnapshot(snapshotId, 0);
  });
  let isBeginning = answer.status !== 206;
  for await (const part of largeParts(partsOf(answer))) {
    if (isOver?.()) throw new OtherShopDataError();
    if (isBeginning) {
      // What has arrived before must not make way for somebody else's page.
      if (part[0] === '<'.charCodeAt(0)) throw notFromServer();
      await files.delete(name);
      length = 0;
      isBeginning = false;
    }
    await files.append(name, part, length);
    length += part.length;
    show(length);
  }
  if (sizeBytes !== undefined && length < sizeBytes) throw new ApiError('network', 'network_error');
  return length;
}

/** Joins small pieces into large ones. If the download breaks off, what has arrived is still passed on. */
async function* largeParts(parts: AsyncIterable<Uint8Array<ArrayBuffer>>): AsyncGenerator<Uint8Array> {
  let waiting: Uint8Array<ArrayBuffer>[] = [];
  let length = 0;
  let failure: unknown;
  try {
    for await (const part of parts) {
      waiting.push(part);
      length += part.length;
      if (length < PART) continue;
      yield joinBytes(waiting);
      waiting = [];
      length = 0;
    }
  } catch (error) {
    failure = error;
  }
  if (length > 0) yield joinBytes(waiting);
  if (failure) throw failure;
}
