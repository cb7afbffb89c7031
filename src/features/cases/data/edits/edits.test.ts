/*
 * Runs the edit functions of a repair through a test writer and checks what they leave behind: the
 * rows in the database, the newest outbox entry, or the code with which an edit is refused. Before
 * each test, one repair with two devices is saved anew, so ids and device numbers start out the
 * same. Within a test the steps build on each other: statuses, removed devices and emptied
 * outboxes carry over to the lines below.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { saveIntake } from '../intake/save-intake.ts';
import { deleteCase } from './delete-case.ts';
import { assignTechnician, editCase } from './edit-case.ts';
import { addDevice, editDevice, markNotRepairable, removeDevice } from './edit-devices.ts';
import { setEstimatedPrice, setExtraFees } from './edit-prices.ts';

const caseId = 'case';

let db: Database;
let writer: SyncWriter;
let phone: string;
let tablet: string;

beforeEach(async () => {
  ({ db, writer } = testWriter());
  const customer = { name: 'Amel', phone: '+213555123456' };
  const devices = [{ problem: 'Écran', color: 'Noir', accessories: ['charger'] }, { problem: 'Batterie' }];
  const intake = { id: caseId, customer, devices, priority: 'normal' } as const;
  const { itemIds } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  // The ids come back in the order of the devices given: the one with the fault `Écran` is
  // `phone`, the one with `Batterie` is `tablet`.
  [phone, tablet] = itemIds as [string, string];
});

/** The last change that waits for the server. */
async function told() {
  // The highest `seq` is the newest entry. With an empty outbox the result is undefined, an empty
  // object and null.
  const last = await db.first(sql`SELECT * FROM ${outboxOps} ORDER BY seq DESC`, outboxOps);
  return [last?.op, JSON.parse(last?.changes ?? '{}'), JSON.parse(last?.meta ?? 'null')];
}

/**
 * Writes the column directly, past the rules for status changes, so that a test can start from a
 * status without the steps that lead to it. It has no WHERE because the database holds a single
 * repair.
 */
const setStatus = (status: string) => db.run(sql`UPDATE ${cases} SET status = ${status}`);

it('changes only what differs on a device, and never clears its problem', async () => {
  // ` Noir ` equals the stored `Noir` once trimmed, so no column differs and the newest outbox
  // entry stays the one from the intake.
  const input = { problem: 'Écran', color: ' Noir ', accessories: ['charger'] };
  const before = await told();
  await writer.transaction(editDevice, { caseId, itemId: phone, input });
  expect(await told()).toEqual(before);
  // The empty problem is ignored, while the missing colour clears the stored one. The accessories
  // are the same as before and are not sent.
  const changed = { problem: '', brand: ' Samsung ', accessories: ['charger'] };
  await writer.transaction(editDevice, { caseId, itemId: phone, input: changed });
  expect(await told()).toEqual(['update', { brand: 'Samsung', color: null }, null]);
  await setStatus('delivered');
  await expect(writer.transaction(editDevice, { caseId, itemId: phone, input: changed })).rejects.toThrow(
    'case_closed',
  );
});

it('never gives the number of a device twice', async () => {
  // Nothing waits for the server: it has both devices.
  await db.run(sql`DELETE FROM ${outboxOps}`);
  // The tablet had number 2. The next device gets 3, although 2 is free again.
  await writer.transaction(removeDevice, { caseId, itemId: tablet, reason: 'Erreur' });
  expect(await told()).toEqual(['delete', {}, { reason: 'Erreur' }]);
  // The phone is now the last device, and a repair must keep one.
  await expect(writer.transaction(removeDevice, { caseId, itemId: phone, reason: '' })).rejects.toThrow(
    'last_item',
  );
  const id = await writer.transaction(addDevice, caseId, { problem: 'Haut-parleur' });
  const [added] = await db.all(sql`SELECT * FROM ${caseItems} WHERE id = ${id}`, caseItems);
  expect(added).toMatchObject({ itemIndex: 3, labelCode: expect.stringMatching(/-3$/), cycle: 1 });
  // In the second cycle the count starts again at 1. The label then carries `-R1-` before the
  // number, which keeps it apart from device 1 of the first cycle.
  await db.run(sql`UPDATE ${cases} SET current_cycle = 2`);
  const first = await writer.transaction(addDevice, caseId, { problem: 'Micro' });
  const alone = await db.first(sql`SELECT * FROM ${caseItems} WHERE id = ${first}`, caseItems);
  expect(alone).toMatchObject({ itemIndex: 1, labelCode: expect.stringMatching(/-R1-1$/) });
  await setStatus('in_progress');
  await expect(writer.transaction(addDevice, caseId, { problem: 'Vitre' })).rejects.toThrow('items_locked');
});

it('lets go of the parts that were planned for a device, and keeps one that parts went into', async () => {
  const part = { caseId, caseItemId: tablet, name: 'Batterie', sellPrice: 900, lineTotal: 900 };
  const planned = await writer.create(caseParts, { ...part, state: 'planned' });
  const used = await writer.create(caseParts, { ...part, state: 'used' });
  const removal = { caseId, itemId: tablet, reason: '' };
  // One used part is enough to block both the removal of its device and the deletion of the whole
  // repair. The planned part beside it does not lift the refusal.
  await expect(writer.transaction(removeDevice, removal)).rejects.toThrow('item_has_used_parts');
  await expect(writer.transaction(deleteCase, caseId, '')).rejects.toThrow('case_not_deletable');
  // Once the used part is deleted it no longer counts, and the same removal goes through.
  await writer.delete(caseParts, used);
  await writer.transaction(removeDevice, removal);
  // Nobody deleted the planned part itself: it went together with its device.
  const left = await db.all(sql`SELECT * FROM ${caseParts} WHERE deleted_at IS NULL`, caseParts);
  expect(left.map(({ id }) => id)).not.toContain(planned);
  await writer.transaction(deleteCase, caseId, '');
  expect(await db.all(sql`SELECT * FROM ${cases} WHERE deleted_at IS NULL`, cases)).toEqual([]);
});

it('gives a device up for a reason, and takes that back', async () => {
  const verdict = { caseId, itemId: phone, reason: ' Oxydé ' };
  // The status right after the intake is too early for a verdict; `inspected` allows it.
  await expect(writer.transaction(markNotRepairable, verdict)).rejects.toThrow('item_decision_locked');
  await setStatus('inspected');
  await writer.transaction(markNotRepairable, verdict);
  // `seen` carries the decision that stood before the change, here `pending`.
  expect(await told()).toEqual([
    'update',
    { decision: 'not_repairable', not_repairable_reason: 'Oxydé' },
    { seen: { decision: 'pending' } },
  ]);
  // Without a reason the verdict is taken back, and the old reason is cleared with it. The empty
  // object matches whatever the meta holds, so its content is not checked here.
  await writer.transaction(markNotRepairable, { ...verdict, reason: undefined });
  expect(await told()).toMatchObject(['update', { decision: 'pending', not_repairable_reason: null }, {}]);
});

it('changes what was agreed at the intake, and tells why a technician has the repair', async () => {
  await writer.transaction(editCase, caseId, { priority: 'urgent' });
  expect(await told()).toEqual(['update', { priority: 'urgent' }, null]);
  await writer.transaction(assignTechnician, { caseId, technicianId: 'karim', note: ' Soudure ' });
  // The cycle id is created while the intake is saved, so it has to be read back before it can be
  // compared.
  const { currentCycleId: cycle_id } = (await db.first(sql`SELECT * FROM ${cases}`, cases))!;
  expect(await told()).toEqual(['update', { technician_id: 'karim' }, { cycle_id, note: 'Soudure' }]);

  const fee = { id: 'f', type: 'delivery', label: ' Yassir ', amount: 40_000 } as const;
  // 40,000 and 10,000 add up to 50,000. No `before` is passed, so the stored fees serve as the
  // starting point.
  await writer.transaction(setExtraFees, caseId, [fee, { ...fee, id: 'g', amount: 10_000 }]);
  const [, fees] = await told();
  expect(fees).toMatchObject({ extra_fees: 50_000, extra_fee_lines: [{ label: 'Yassir' }, { id: 'g' }] });
  // For the same reason an empty list removes both fees: the lines become null, not an empty list,
  // and the sum 0.
  await writer.transaction(setExtraFees, caseId, []);
  expect(await told()).toMatchObject(['update', { extra_fees: 0, extra_fee_lines: null }, { cycle_id }]);

  // The estimate can change until the customer has answered; from `quote_accepted` on it is
  // locked.
  await writer.transaction(setEstimatedPrice, caseId, 100);
  await setStatus('quote_accepted');
  await expect(writer.transaction(setEstimatedPrice, caseId, 200)).rejects.toThrow('estimate_locked');
});
