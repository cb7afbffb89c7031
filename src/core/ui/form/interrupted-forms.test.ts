import { createElement, type ReactNode } from 'react';
import { expect, it } from 'vitest';
import { type AuthSession, currentSessionProvider, sessionControllerProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { Container, override, state } from '#core/providers/index.ts';
import { beginEditing } from './edited-record.ts';
import { findInterrupted, keepInterrupted, takeInterrupted } from './interrupted-forms.ts';
import { SaveIds } from './save-ids.ts';

const Dialog = (_: { opened: object }) => null;
const dialogFor = (opened: object) => createElement(Dialog, { opened });
const dialog = dialogFor({ summary: { id: 'screen', status: 'pending' }, notes: [] });
const typed = { note: 'Écran fendu' };

it('gives what somebody typed back to them alone, in the same dialog about the same record in the same branch', () => {
  const amel = someSession({ id: 'amel', branchIds: ['alger'] });
  const session = state<AuthSession | undefined>('session', () => amel);
  const container = new Container([override(currentSessionProvider, (ref) => ref.watch(session))]);
  const found = (at: ReactNode = dialog, { of = 1, record = { note: '' } as object } = {}) =>
    findInterrupted(container, { at, of }, record).here?.edited.values;
  keepInterrupted(container, {
    place: { at: dialog, of: 1 },
    edited: { ...beginEditing({ note: '' }), values: typed },
    ids: new SaveIds(),
  });

  expect(found()).toBe(typed);
  expect(found(dialogFor({ summary: { id: 'screen', status: 'inspected' }, notes: [{ id: 'n' }] }))).toBe(
    typed,
  );
  expect(found(dialogFor({ summary: { id: 'glass', status: 'pending' }, notes: [] }))).toBeUndefined();
  expect(found(dialogFor({ run: () => {} }))).toBeUndefined();
  expect(found(dialog, { record: { amount: 0 } })).toBeUndefined();
  expect(found(dialog, { of: 2 })).toBeUndefined();

  const karim = someSession({ id: 'karim', branchIds: ['alger'] });
  const elsewhere = someSession({ id: 'amel', branchIds: ['oran'] });
  for (const [other, branchId] of [[karim], [elsewhere, 'alger']] as const) {
    container.set(session, other);
    const { here, elsewhere } = findInterrupted(container, { at: dialog, of: 1 }, { note: '' });
    expect([here, elsewhere?.branchId]).toEqual([undefined, branchId]);
  }
  container.set(session, amel);
  expect(found()).toBe(typed);

  // The server has ended the session: its author comes back.
  container.set(sessionControllerProvider, { status: 'signedOut', reason: 'sessionExpired' });
  container.set(session, undefined);
  container.set(session, amel);
  expect(found()).toBe(typed);

  container.set(sessionControllerProvider, { status: 'signedOut', reason: 'none' });
  container.set(session, undefined);
  container.set(session, amel);
  expect(found()).toBeUndefined();
});

it('forgets only the form that is on the screen again, also when its page shows once more', () => {
  const container = new Container([override(currentSessionProvider, () => someSession())]);
  const places = ['/customers/new', '/expenses/new'].map((at) => ({ at, of: undefined }));
  for (const place of places) {
    keepInterrupted(container, { place, edited: beginEditing({ note: place.at }), ids: new SaveIds() });
  }
  const found = () => places.map((place) => findInterrupted(container, place, { note: '' }).here);
  const [first, second] = found();
  for (const _ of ['opened', 'shown again']) takeInterrupted(container, first!);
  expect(found()).toEqual([undefined, second]);
});
