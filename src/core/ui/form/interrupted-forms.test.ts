/*
 * Tests how typed values are kept in memory and found again, by member, branch, place and field
 * names. Each test has one container throughout, since the kept forms live in it, and changes the
 * session or takes forms out between lookups.
 */
import { expect, it } from 'vitest';
import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { type AuthSession, currentSessionProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { Container, override, state } from '#core/providers/index.ts';
import { beginEditing } from './edited-record.ts';
import {
  dropFailed,
  type FormPlace,
  findInterrupted,
  keepInterrupted,
  takeInterrupted,
} from './interrupted-forms.ts';
import { SaveIds } from './save-ids.ts';

const dialog = { at: 'dialog', of: 'payment screen' };
const typed = { note: 'Écran fendu' };

it('gives what somebody typed back to them alone, in the same dialog about the same record in the same branch', () => {
  const amel = someSession({ id: 'amel', branchIds: ['alger'] });
  const session = state<AuthSession | undefined>('session', () => amel);
  // The override watches `session`, so setting that state below changes who is signed in without
  // replacing the container and losing its forms.
  const container = new Container([override(currentSessionProvider, (ref) => ref.watch(session))]);
  // Only the names of the record's fields are compared, so `{ note: '' }` finds a form whose note
  // has been filled in.
  const found = (place: Partial<FormPlace> = {}, record: object = { note: '' }) =>
    findInterrupted(container, { ...dialog, ...place }, record).here?.edited.values;
  keepInterrupted(container, {
    place: dialog,
    edited: { ...beginEditing({ note: '' }), values: typed },
    ids: new SaveIds(),
  });

  expect(found()).toBe(typed);
  expect(found({ of: 'payment glass' })).toBeUndefined();
  expect(found({ at: '/cases/screen' })).toBeUndefined();
  expect(found({}, { amount: 0 })).toBeUndefined();

  const karim = someSession({ id: 'karim', branchIds: ['alger'] });
  const elsewhere = someSession({ id: 'amel', branchIds: ['oran'] });
  // Karim finds nothing at all. Amel in Oran finds her form under `elsewhere`, with the branch
  // `alger` in which she typed it.
  for (const [other, branchId] of [[karim], [elsewhere, 'alger']] as const) {
    container.set(session, other);
    const { here, elsewhere } = findInterrupted(container, dialog, { note: '' });
    expect([here, elsewhere?.branchId]).toEqual([undefined, branchId]);
  }
  container.set(session, amel);
  expect(found()).toBe(typed);

  // Somebody else has signed her out to use the device.
  container.set(session, undefined);
  container.set(session, karim);
  expect(found()).toBeUndefined();
  container.set(session, amel);
  expect(found()).toBe(typed);

  // A wipe clears the forms of all members, even with their author still signed in.
  container.set(localWipeProvider, { done: true });
  expect(found()).toBeUndefined();
});

it('forgets only the form that is on the screen again, also when its page shows once more', () => {
  const container = new Container([override(currentSessionProvider, () => someSession())]);
  const places = ['/customers/new', '/expenses/new'].map((at) => ({ at, of: undefined }));
  for (const place of places) {
    keepInterrupted(container, { place, edited: beginEditing({ note: place.at }), ids: new SaveIds() });
  }
  // Each lookup also marks what it finds as offered, and `dropFailed` goes by those marks.
  const found = () => places.map((place) => findInterrupted(container, place, { note: '' }).here);
  const [first, second] = found();
  // Taking the same form twice must be harmless to the second one.
  for (const _ of ['opened', 'shown again']) takeInterrupted(container, first!);
  expect(found()).toEqual([undefined, second]);
  // The page of the second one failed.
  dropFailed(container);
  // The second form was offered but not taken, so it is dropped.
  expect(found()).toEqual([undefined, undefined]);
});
