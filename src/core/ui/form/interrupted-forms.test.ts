import { createElement } from 'react';
import { expect, it } from 'vitest';
import { type AuthSession, currentSessionProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { Container, override, state } from '#core/providers/index.ts';
import { beginEditing } from './edited-record.ts';
import { findInterrupted, keepInterrupted, takeInterrupted } from './interrupted-forms.ts';
import { SaveIds } from './save-ids.ts';

const Dialog = (_: { opened: object }) => null;
const dialogFor = (opened: object) => createElement(Dialog, { opened });
const place = dialogFor({ summary: { id: 'screen', status: 'pending' }, notes: [] });
const typed = { note: 'Écran fendu' };

it('gives what somebody typed back to them alone, in the same dialog about the same record', () => {
  const session = state<AuthSession | undefined>('session', () => someSession({ id: 'amel' }));
  const container = new Container([override(currentSessionProvider, (ref) => ref.watch(session))]);
  const found = (where = place, record: object = { note: '' }) =>
    findInterrupted(container, where, record)?.edited.values;
  keepInterrupted(container, {
    place,
    edited: { ...beginEditing({ note: '' }), values: typed },
    ids: new SaveIds(),
  });

  expect(found()).toBe(typed);
  expect(found(dialogFor({ summary: { id: 'screen', status: 'inspected' }, notes: [{ id: 'n' }] }))).toBe(
    typed,
  );
  expect(found(dialogFor({ summary: { id: 'glass', status: 'pending' }, notes: [] }))).toBeUndefined();
  expect(found(dialogFor({ run: () => {} }))).toBeUndefined();
  expect(found(place, { amount: 0 })).toBeUndefined();

  container.set(session, someSession({ id: 'karim' }));
  expect(found()).toBeUndefined();
  container.set(session, someSession({ id: 'amel' }));
  expect(found()).toBe(typed);

  container.set(session, undefined);
  container.set(session, someSession({ id: 'amel' }));
  expect(found()).toBeUndefined();
});

it('forgets only the form that is on the screen again, also when its page shows once more', () => {
  const container = new Container([override(currentSessionProvider, () => someSession())]);
  const [first, second] = ['/customers/new', '/expenses/new'].map((place) => ({
    place,
    edited: beginEditing({ note: place }),
    ids: new SaveIds<{ note: string }>(),
  }));
  for (const form of [first!, second!]) keepInterrupted(container, form);
  for (const _ of ['opened', 'shown again']) takeInterrupted(container, first!);
  expect(findInterrupted(container, first!.place, { note: '' })).toBeUndefined();
  expect(findInterrupted(container, second!.place, { note: '' })).toBe(second);
});
