/*
 * Checks what the intake form holds when its page opens: a saved draft, a chosen customer, a copy
 * of an earlier repair, or nothing. Each test starts with a new database and draft store, which
 * `open` hands to `openIntake` along with the beginning under test. Drafts are put there through
 * the store, or as raw text in the preferences when their shape is the point. `isRestored` tells
 * whether the draft was continued.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { customers } from '#core/db/tables/customers.ts';
import { users } from '#core/db/tables/users.ts';
import { someRow } from '#core/db/test-database.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { testDraftStore } from '#core/shop/test-draft-store.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import type { PreferencesStore } from '#platform/preferences-store.ts';
import { intakeDraft } from './intake-draft.ts';
import { emptyDevice, emptyIntake, type IntakeFormState } from './intake-form-state.ts';
import { intakeSubmission } from './intake-submission.ts';
import { openIntake } from './open-intake.ts';
import { saveIntake } from './save-intake.ts';

const typed: IntakeFormState = {
  ...emptyIntake(),
  phone: '0555 12 34 56',
  name: 'Amel',
  typedPhones: ['0661 00 00 01'],
  devices: [
    {
      ...emptyDevice(),
      model: 'A54',
      problemLabels: ['Écran cassé'],
      checks: { touch: 'fail' },
      secretType: 'pin',
      secretValue: '2580',
      photos: [{ id: 'front', bytes: new Uint8Array([1, 2]), mime: 'image/jpeg' }],
    },
  ],
  promisedAt: 1_700_000_000_000,
  priority: 'urgent',
};

let db: Database;
let writer: SyncWriter;
let preferences: PreferencesStore;
let drafts: DraftStore<IntakeFormState>;
const open = (beginning: Parameters<typeof openIntake>[1] = {}) =>
  openIntake({ read: db, tenantId: 'shop', drafts }, beginning);

beforeEach(() => {
  ({ db, writer } = testWriter());
  const device = testDraftStore(intakeDraft, db);
  preferences = device.preferences;
  drafts = device.start();
});

it('goes on with what was typed before, photos too, but leaves the unlock code to be typed again', async () => {
  await drafts.save(typed);
  // The device may come back under another id. Its lock type stays, but the code is empty.
  const device = { ...typed.devices[0], id: expect.any(String), secretValue: '' };
  expect(await open()).toEqual({ form: { ...typed, devices: [device] }, isRestored: true });
});

it.each([
  ['active', 'karim'],
  ['deactivated', null],
] as const)('leaves the repair to a technician who is %s: %s', async (status, technicianId) => {
  // The id is looked up among the shop's listed technicians. A deactivated user is not found
  // there, so the draft opens with nobody assigned.
  await db.run(someRow(users, { id: 'karim', status }));
  await drafts.save({ ...typed, technicianId: 'karim' });
  expect(await open()).toMatchObject({ form: { technicianId } });
});

it('begins anew once the repair of a draft was saved', async () => {
  await drafts.save(typed);
  // The submission carries the draft's own id. Nothing here clears the draft by hand: after this
  // save the next opening no longer restores it, and its stored text is gone.
  await writer.transaction(saveIntake, intakeSubmission(typed), { currency: 'DZD', isOffline: true });
  expect(await open()).toMatchObject({ form: { name: '' }, isRestored: false });
  expect(preferences.read('draft')).toBeUndefined();
});

it('goes on after a reload with what was typed for another customer than the page was opened for', async () => {
  const customerId = await writer.create(customers, { name: 'Karim', primaryPhone: '+213661000000' });
  const { form } = await open({ customerId, pageId: 'page' });
  // The spread keeps the page id, while the customer no longer matches the one the page was opened
  // for. Only the equal page id can restore this draft.
  await drafts.save({ ...form, customerId: null, name: 'Amel', devices: typed.devices });
  const left = { customerId: null, name: 'Amel', devices: [{ photos: typed.devices[0]!.photos }] };
  expect(await open({ customerId, pageId: 'page' })).toMatchObject({ form: left, isRestored: true });
  // Under another page id neither the customer nor the page matches, so the form begins for Karim.
  expect(await open({ customerId, pageId: 'next' })).toMatchObject({ form: { name: 'Karim' } });
});

// A phone of the wrong type discards the whole draft. Other misfits only fall back: "high" is read
// as "normal", the text date as null, and an empty list as one empty device.
it.each([
  ['no JSON', '{"phone"', undefined],
  ['a phone that is a number', '{"phone":555,"name":"Amel"}', undefined],
  [
    'a date that is a text, and no device',
    '{"name":"Amel","promised_at":"2026-03-31","priority":"high","items":[]}',
    { promisedAt: null, priority: 'normal', devices: [{ model: '' }] },
  ],
])('reads a draft with %s', async (_case, stored, form) => {
  await preferences.write('draft', stored);
  expect(await open()).toMatchObject({ isRestored: form !== undefined, form: form ?? { name: '' } });
  // Without an expected form this compares with undefined, so the unreadable text must have been
  // removed. Otherwise the stored text must be unchanged.
  expect(preferences.read('draft')).toBe(form && stored);
});

it('opens for a customer, or as another repair of theirs, and leaves the draft of somebody else alone', async () => {
  await drafts.save(typed);
  const customerId = await writer.create(customers, {
    name: 'Karim',
    primaryPhone: '+213661000000',
    isBlacklisted: true,
  });
  const karim = { customerId, name: 'Karim', phone: '+213661000000', blacklisted: true };
  expect(await open({ customerId })).toMatchObject({ form: karim, isRestored: false });

  const laptop = { categoryId: 'laptops', brand: ' HP ', model: null, serial: null, color: null };
  // One device more than the form takes: the copy is cut to 20.
  const seed = { customerId, devices: Array(21).fill(laptop) };
  const { form } = await open({ seed });
  expect(form).toMatchObject(karim);
  expect(form.devices).toHaveLength(20);
  expect(form.devices[19]).toMatchObject({ categoryId: 'laptops', brand: 'HP', model: '' });

  await writer.delete(customers, customerId);
  // The customer's row is gone, so the form opens without them instead of failing.
  expect(await open({ customerId })).toMatchObject({ form: { customerId: null, name: '' } });
  // None of the openings above, for a customer or from a seed, used up the draft.
  expect(await open()).toMatchObject({ form: { name: 'Amel' }, isRestored: true });
});
