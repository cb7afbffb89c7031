/*
 * Checks that a repair and its photos reach the database together, even when the app never hears
 * that the save succeeded. A simulated device keeps one in-memory database, file store and secret
 * store, and each start puts a new container on top of them. The first start runs through an
 * engine wrapper that fails right after the commit which stores the repair. The second start reads
 * what was left behind, then saves the same repair again with one more photo.
 */
import { expect, it } from 'vitest';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { fileStoreProvider, secureStoreProvider, sqlEngineProvider } from '#core/device/capabilities.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { Container, override } from '#core/providers/index.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import type { SqlEngine } from '#platform/sql-engine.ts';
import { emptyDevice, emptyIntake, type IntakeFormState } from '../../data/intake/intake-form-state.ts';
import { saveRepair } from './save-repair.ts';

/**
 * The bytes spell the id, so a photo read back can be recognised: the one called front has to
 * decode to "front".
 */
const photo = (id: string) => ({ id, bytes: new TextEncoder().encode(id), mime: 'image/jpeg' });
/**
 * Built once for the whole test, so both saves carry the same repair id. With a new intake for
 * each save, the second would be another repair and not a repetition.
 */
const intake = { ...emptyIntake(), phone: '0555123456', name: 'Zoé' };
/** The photos are of the second device. */
const withPhotos = (...ids: string[]): IntakeFormState => ({
  ...intake,
  devices: [emptyDevice(), { ...emptyDevice(), problemText: 'Écran cassé', photos: ids.map(photo) }],
});

/** A device that stays the same through every start of the app. */
function counter() {
  // These three live outside the function returned below. Created inside it, each start would find
  // an empty device and the second half of the test would prove nothing.
  const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
  const files = memoryFileStore();
  const secrets = memorySecureStore();
  // The wrapper applies to one start only. Called without an argument, it hands out the bare
  // engine, with the data that the wrapped start wrote.
  return (sqlEngine: (engine: SqlEngine) => SqlEngine = () => engine) =>
    new Container([
      override(sqlEngineProvider, () => sqlEngine(engine)),
      override(fileStoreProvider, () => files),
      override(secureStoreProvider, () => secrets),
      override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined })),
    ]);
}

/** Loses the device as soon as a repair is in its database; nobody hears that it is. */
function lostAfterSaving(engine: SqlEngine): SqlEngine {
  let isLost = false;
  return {
    ...engine,
    // Only a batch that begins with COMMIT can trigger the loss. One that leaves the cases table
    // empty passes as usual; the first that leaves a row there is already permanent when the
    // caller gets the error, and later calls fail before they reach the engine.
    async execute(calls, options) {
      if (isLost) throw new Error('lost');
      const results = await engine.execute(calls, options);
      if (calls[0]?.sql !== 'COMMIT') return results;
      const [saved] = await engine.execute([{ sql: 'SELECT id FROM cases' }]);
      isLost = saved!.rows.length > 0;
      return isLost ? Promise.reject(new Error('lost')) : results;
    },
  };
}

it('has the photos of a repair as soon as it has the repair, and each once', async () => {
  const start = counter();
  await expect(saveRepair(start(lostAfterSaving), withPhotos('front', 'back'))).rejects.toThrow('lost');

  const app = start();
  // Finds only photos that are queued for upload and attached to item 2, the second device. A
  // photo queued twice would show up as two rows.
  const queued = () =>
    app.read(appDatabaseProvider).all(
      sql`SELECT attachment.id FROM ${attachments} attachment
            JOIN ${uploadQueue} ON attachment_id = attachment.id
            JOIN ${caseItems} device ON device.id = attachment.attachable_id AND item_index = 2
            ORDER BY attachment.id`,
      { id: uuid() },
    );
  expect(await queued()).toEqual([{ id: 'back' }, { id: 'front' }]);
  const bytes = await app.read(attachmentStoreProvider).bytesFor('front', 'full');
  expect(new TextDecoder().decode(bytes)).toBe('front');

  // Whoever saw that fail takes another photo, and saves again.
  const saved = await saveRepair(app, withPhotos('front', 'back', 'side'));
  expect(saved).toEqual({ caseId: intake.id, lostPhotos: false });
  // Two photos and then three give three rows, not five, because the repeated ids stand for the
  // same photos.
  expect(await queued()).toEqual([{ id: 'back' }, { id: 'front' }, { id: 'side' }]);
});
