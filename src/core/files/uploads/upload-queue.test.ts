/*
 * Runs `uploadPending` against a device held in memory: a test database, a vault over a memory
 * file store, and an api whose reply each test picks. A test saves images through the attachment
 * store, starts one or more passes, then checks which ids reached the api and what the attachment
 * row and its queue entry say. Time stands still unless `pass` moves it, so waiting times come out
 * exact. Each call of `device` builds its own stores, so tests share no state.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { enqueue } from '#core/sync/outbox.ts';
import { DAY } from '#core/time/durations.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import { createAttachmentStore } from '../attachment-store.ts';
import { AttachmentVault } from '../attachment-vault.ts';
import type { FilesContext } from '../files-context.ts';
import { Seal } from '../seal.ts';
import { queueFileAgain } from './refused-files.ts';
import { uploadPending } from './upload-queue.ts';

const photo = { bytes: new Uint8Array([1, 2, 3]), mime: 'image/jpeg' };

/** A device with a server that answers uploads with `answer`. */
function device(answer: (id: string) => Promise<void> | void = () => {}) {
  // Only differences to this value matter, as the clock is read through `now` and moved by `pass`,
  // backwards too.
  let time = 1_000_000;
  const sent: string[] = [];
  const files = memoryFileStore();
  const context: FilesContext = {
    database: testDatabase(),
    vault: new AttachmentVault(files, new Seal(memorySecureStore())),
    api: {
      async upload({ id }) {
        // Noted before the answer comes, so `sent` lists tries, including those that fail.
        sent.push(id);
        await answer(id);
      },
      download: async () => undefined,
    },
    render: async () => undefined,
    session: () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined }),
    deviceId: async () => 'device',
    now: () => time,
  };
  const store = createAttachmentStore(context);
  return {
    context,
    sent,
    files,
    pass: (duration: number) => {
      time += duration;
    },
    savePhoto: (attachableId = 'item') =>
      store.saveImage({ attachableType: 'case_item', attachableId, kind: 'photo_intake' }, photo),
    saveSignature: () =>
      store.saveImage({ attachableType: 'case', attachableId: 'case', kind: 'signature_pickup' }, photo),
    upload: () => uploadPending(context, 'shop'),
    async stateOf(id: string) {
      const [row, entry] = await Promise.all([
        context.database.first(sql`SELECT * FROM ${attachments} WHERE id = ${id}`, attachments),
        context.database.first(sql`SELECT * FROM ${uploadQueue} WHERE attachment_id = ${id}`, uploadQueue),
      ]);
      // Seconds until the next try: an entry due at 1,030,000 gives 30 while the clock stands at
      // 1,000,000. Null means that no try is planned, undefined that the entry has left the queue.
      const waitsFor = entry?.nextAttemptAt ? (entry.nextAttemptAt - time) / 1000 : entry?.nextAttemptAt;
      return { status: row?.uploadStatus, attempts: entry?.attempts, error: entry?.lastError, waitsFor };
    },
  };
}

/**
 * What `sendFile` compares with the final statuses is `status`, and `code` is what ends up as
 * `lastError`.
 */
const refused = (status: number, code: string) => new ApiError('client', code, { status });

// Two rows share status 409 and differ only in their code: `idempotency_in_progress` is the
// exception that stays in the queue. A first failure that is not final waits 30 s, since 30,000 ms
// × 2^0 is 30,000.
it.each([
  ['a server in trouble', refused(500, 'server_error'), 'pending_upload', 30],
  ['a row that is not there yet', refused(404, 'not_found'), 'pending_upload', 30],
  ['the first try, still being worked on', refused(409, 'idempotency_in_progress'), 'pending_upload', 30],
  ['another file under its id', refused(409, 'id_conflict'), 'failed', null],
  ['a file that is too large', refused(413, 'attachment_too_large'), 'failed', null],
  ['a kind of file it does not take', refused(415, 'attachment_unsupported_type'), 'failed', null],
  ['a fault in the request', refused(422, 'validation_failed'), 'failed', null],
])('tries again only what can succeed: %s', async (_, error, status, waitsFor) => {
  const { savePhoto, upload, stateOf } = device(() => Promise.reject(error));
  const id = await savePhoto();
  await upload();
  expect(await stateOf(id)).toEqual({ status, attempts: 1, error: error.code, waitsFor });
});

it('sends a refused photo again when its author asks for it', async () => {
  // Holds a single refusal. Once it is popped, `pop` gives undefined and the next try succeeds.
  const answers = [refused(413, 'attachment_too_large')];
  const { context, savePhoto, upload, stateOf, sent } = device(() => {
    const refusal = answers.pop();
    if (refusal) throw refusal;
  });
  const id = await savePhoto();
  await upload();
  // Sends nothing: the refusal left `next_attempt_at` null, and a comparison with null never
  // selects a row. `queueFileAgain` puts a time there again.
  await upload();
  expect(sent).toEqual([id]);
  await queueFileAgain(context, id);
  await upload();
  expect(await stateOf(id)).toMatchObject({ status: 'uploaded' });
});

it('sends a photo that was taken while the clock was ahead', async () => {
  const { savePhoto, upload, sent, pass } = device();
  const id = await savePhoto();
  // The entry is now due seven days ahead, far beyond the longest delay of an hour. The second
  // condition of the queue's query picks it up; without it the photo would wait the whole week.
  pass(-7 * DAY);
  await upload();
  expect(sent).toEqual([id]);
});

it('waits twice as long after each failure, an hour at most, until the server has the file', async () => {
  // One failure for each round of the loop below, so the upload after the loop is the first to
  // succeed.
  let failures = 8;
  const { savePhoto, upload, stateOf, pass, sent } = device(() => {
    if (failures-- > 0) throw refused(500, 'server_error');
  });
  const id = await savePhoto();
  const waits: unknown[] = [];
  for (let attempt = 1; attempt <= 8; attempt++) {
    await upload();
    const { waitsFor } = await stateOf(id);
    waits.push(waitsFor);
    // Stops 1 ms before the entry is due, so the next upload must leave it alone. The last
    // millisecond then makes it due exactly, which `<=` accepts. If the early call did send,
    // `sent` would hold more than 8 ids.
    pass(Number(waitsFor) * 1000 - 1);
    await upload();
    pass(1);
  }
  // The eighth wait would be 30 × 2^7 = 3840 s and is cut to 3600.
  expect(waits).toEqual([30, 60, 120, 240, 480, 960, 1920, 3600]);
  expect(sent).toHaveLength(8);
  await upload();
  // `attempts` is undefined because a sent file loses its queue entry.
  expect(await stateOf(id)).toMatchObject({ status: 'uploaded', attempts: undefined });
});

it('sends signatures first, then photos in the order they were taken', async () => {
  const { savePhoto, saveSignature, upload, sent, pass } = device();
  const first = await savePhoto();
  // Gives the photos different creation times. With equal ones, the order would fall to their ids.
  pass(1000);
  const second = await savePhoto();
  pass(1000);
  const signature = await saveSignature();
  await upload();
  expect(sent).toEqual([signature, first, second]);
});

it('stops without a network, and counts that against nobody', async () => {
  const { savePhoto, upload, stateOf, sent, pass } = device(() => {
    throw new ApiError('network', 'network_error');
  });
  const id = await savePhoto();
  // Makes the first photo the older one, so it is certain which of the two is tried.
  pass(1);
  await savePhoto();
  await expect(upload()).rejects.toThrow(ApiError);
  // The error leaves the loop at the first photo, so the second is never tried.
  expect(sent).toEqual([id]);
  // The entry is untouched: still due at the moment of saving, which is now 1 ms ago.
  expect(await stateOf(id)).toEqual({ status: 'pending_upload', attempts: 0, error: null, waitsFor: -0.001 });
});

it('keeps a photo until the server has the row that it belongs to', async () => {
  const { context, savePhoto, upload, sent } = device();
  const time = { now: context.now(), serverTime: context.now() };
  await enqueue(context.database, {
    entity: 'case_items',
    entityId: 'item',
    op: 'create',
    changes: {},
    userId: 'amel',
    ...time,
  });
  const waiting = await savePhoto('item');
  const free = await savePhoto('another');
  // Changes every operation in the outbox, which here is the single one for `item`.
  const setState = (state: string) => context.database.run(sql`UPDATE ${outboxOps} SET state = ${state}`);
  // `another` has no operation, so its photo leaves in the first round. The other stays due
  // throughout, as an outcome of `waits` writes nothing. `rejected` holds it back only because the
  // operation is a `create`.
  for (const state of ['pending', 'in_flight', 'blocked', 'rejected']) {
    await setState(state);
    await upload();
  }
  expect(sent).toEqual([free]);
  await setState('applied');
  await upload();
  expect(sent).toEqual([free, waiting]);
});

it('sends a photo again when the app was killed before it heard the answer', async () => {
  const { context, savePhoto, upload, sent, stateOf } = device();
  const id = await savePhoto();
  // An upload that never settles stands for the killed app. It bypasses `sent`, so the id expected
  // below comes from the second pass alone.
  const killed = { ...context, api: { ...context.api, upload: () => new Promise<void>(() => {}) } };
  // Not awaited, since it would never end. A pass leaves no mark on the entry before the answer,
  // which is why the next one finds it due.
  void uploadPending(killed, 'shop');
  await upload();
  expect(sent).toEqual([id]);
  expect(await stateOf(id)).toMatchObject({ status: 'uploaded' });
});

it('gives up a photo whose file is gone', async () => {
  const { files, savePhoto, upload, sent, stateOf } = device();
  const id = await savePhoto();
  // Removes the stored bytes but leaves the row and the queue entry. The vault then finds nothing,
  // and the try ends before it reaches the api.
  await files.delete('attachments');
  await upload();
  expect(sent).toEqual([]);
  expect(await stateOf(id)).toMatchObject({ status: 'failed', error: 'file_missing', waitsFor: null });
});
