/*
 * Repeats `saveRepair` with a growing number passed to `start`, until a case row turns up in the
 * database, and looks at the upload queue before each attempt. As long as there is no repair, none
 * of its photos may be queued; once there is one, both must be. A last save with a third photo
 * then checks that a repeat adds the new photo and doubles none.
 */
import { expect, it } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { uuid } from '#core/db/column.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { deviceToLose } from '#core/files/device-to-lose.ts';
import { emptyDevice, emptyIntake, type IntakeFormState } from './intake-form-state.ts';
import { saveRepair } from './save-repair.ts';

const photo = (id: string) => ({ id, bytes: new TextEncoder().encode(id), mime: 'image/jpeg' });
/**
 * Built once, so that each save carries the same id: the last call saves the same repair again,
 * not a second one.
 */
const intake = { ...emptyIntake(), phone: '0555123456', name: 'Zoé' };
/** An intake of two devices, with photos of the second one. */
const withPhotos = (...ids: string[]): IntakeFormState => ({
  ...intake,
  devices: [emptyDevice(), { ...emptyDevice(), problemText: 'Écran cassé', photos: ids.map(photo) }],
});

it('has the photos of a repair as soon as it has the repair, and each once', async () => {
  const start = deviceToLose();
  // The join on `item_index = 2` leaves out photos filed under the first device, and a photo
  // queued twice would show up twice.
  const queued = () =>
    start()
      .read(appDatabaseProvider)
      .all(
        sql`SELECT attachment.id FROM ${attachments} attachment
            JOIN ${uploadQueue} ON attachment_id = attachment.id
            JOIN ${caseItems} device ON device.id = attachment.attachable_id AND item_index = 2
            ORDER BY attachment.id`,
        { id: uuid() },
      );
  const isSaved = async () => (await countRows(start().read(appDatabaseProvider), sql`${cases}`)) > 0;

  // Each attempt in the loop must reject, also the one that left the case row behind. The checks
  // after the loop thus cover a save that failed for its caller although the repair was stored.
  for (let calls = 1; !(await isSaved()); calls++) {
    expect(await queued()).toEqual([]);
    await expect(saveRepair(start(calls), withPhotos('front', 'back'))).rejects.toThrow('lost');
  }
  expect(await queued()).toEqual([{ id: 'back' }, { id: 'front' }]);
  const app = start();
  const bytes = await app.read(attachmentStoreProvider).bytesFor('front', 'full');
  expect(new TextDecoder().decode(bytes)).toBe('front');

  // After the failure, somebody takes another photo and saves again.
  const saved = await saveRepair(app, withPhotos('front', 'back', 'side'));
  expect(saved).toEqual({ caseId: intake.id, lostPhotos: false });
  expect(await queued()).toEqual([{ id: 'back' }, { id: 'front' }, { id: 'side' }]);
});
