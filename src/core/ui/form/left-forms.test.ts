/*
 * Follows a typed form from one page load to the next. Each page is a container with a memory of
 * its own, while files, preferences and secure storage come from one shared `device`, so what a
 * new page finds must have been written there. The steps build on each other: later pages read
 * what earlier ones left or removed.
 */
import { expect, it } from 'vitest';
import { sessionControllerProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import {
  fileStoreProvider,
  preferencesStoreProvider,
  secureStoreProvider,
} from '#core/device/capabilities.ts';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { interruptionsProvider, unsavedWorkProvider } from '#core/navigation/unsaved-work.ts';
import { Container, override } from '#core/providers/index.ts';
import { beginEditing } from './edited-record.ts';
import { findInterrupted, interruptedForms, keepInterrupted, takeInterrupted } from './interrupted-forms.ts';
import { leftFormsProvider } from './left-forms.ts';
import { SaveIds } from './save-ids.ts';

const place = { at: '/expenses/new', of: undefined };
/**
 * The empty fields are listed too, because a form is only found by a record with the same field
 * names.
 */
const record = {
  note: '',
  amount: undefined as number | undefined,
  photo: undefined as PickedFile | undefined,
};
/**
 * The photo has bytes, so the test covers a file besides plain values.
 */
const values = { ...record, note: 'Café', photo: { bytes: new Uint8Array([1, 2]), mime: 'image/jpeg' } };

it('gives what was typed to the next page of its author, until its form is on the screen again', async () => {
  const device = new Container([]);
  const newPage = (id = 'amel') =>
    new Container([
      override(appDatabaseProvider, () => testDatabase()),
      override(sessionControllerProvider, () => ({ status: 'signedIn', session: someSession({ id }) })),
      override(fileStoreProvider, () => device.read(fileStoreProvider)),
      override(preferencesStoreProvider, () => device.read(preferencesStoreProvider)),
      override(secureStoreProvider, () => device.read(secureStoreProvider)),
    ]);
  // `read` has to finish first: it brings what is on the device into the page's memory, where
  // `findInterrupted` looks.
  const left = async (page: Container) => {
    await page.read(leftFormsProvider).read();
    return findInterrupted(page, place, record).here;
  };

  const first = newPage();
  const ids = new SaveIds<typeof record>();
  const id = ids.idOf(values);
  const interrupt = () => keepInterrupted(first, { place, edited: { ...beginEditing(record), values }, ids });
  // An open form is registered as unsaved work, and `write` gets its values through `interrupt`.
  // Afterwards it must not count as interrupted on this page.
  first.read(unsavedWorkProvider).push({ pageId: 'page', ask: async () => true, interrupt });
  await first.read(leftFormsProvider).write();
  // The form is still open there.
  expect(findInterrupted(first, place, record).here).toBeUndefined();

  // Reading as another member must neither show the form nor use it up, as Amel's next page still
  // finds it.
  expect(await left(newPage('karim'))).toBeUndefined();
  const second = newPage();
  const back = await left(second);
  expect(back?.edited).toEqual({ ...beginEditing(record), values });
  // The ids travel with the values, so saving the same values again uses the same id and makes no
  // second record.
  expect(back?.ids.idOf(back.edited.values)).toBe(id);
  // The page is loaded anew before anybody has opened the form.
  expect((await left(newPage()))?.edited.values).toEqual(values);
  // Taking the form clears it from memory, and `forgetOpen` then from the device.
  takeInterrupted(second, back!);
  await second.read(leftFormsProvider).forgetOpen();
  expect(await left(newPage())).toBeUndefined();

  // The app was locked, or has to be updated, and the page is loaded anew at once.
  const closed = newPage();
  // Read for its effect alone, so that the service exists before the interruption is announced.
  closed.read(leftFormsProvider);
  keepInterrupted(closed, { place, edited: { ...beginEditing(record), values }, ids });
  // `keepInterrupted` does not change this counter, so the test does it by hand. The form then has
  // to outlast `forgetOpen`.
  closed.set(interruptionsProvider, 1);
  await closed.read(leftFormsProvider).forgetOpen();
  expect((await left(newPage()))?.edited.values).toEqual(values);
  // Without that, the page has it both in its memory and on the device.
  const unlocked = newPage();
  // The device still holds the form from the page before, so `read` meets one that is already in
  // memory and must not add it twice.
  keepInterrupted(unlocked, { place, edited: { ...beginEditing(record), values }, ids });
  await unlocked.read(leftFormsProvider).read();
  expect(interruptedForms(unlocked)).toHaveLength(1);

  // Its photo was not written in time.
  const files = device.read(fileStoreProvider);
  // With the draft files gone, the note still comes back and only the photo is lost.
  for (const { name } of await files.list('drafts')) await files.delete(name);
  expect((await left(newPage()))?.edited.values).toEqual({ ...values, photo: undefined });
});
