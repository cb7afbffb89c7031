/*
 * Saves a draft, loads it again from a fresh start, and checks that it is gone once its note
 * exists.
 */
import { expect, it } from 'vitest';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { testDraftStore } from '#core/shop/test-draft-store.ts';
import { emptyNote, noteDraft } from './note-draft.ts';

it('keeps an unfinished note until it was added, even if the app closed right then', async () => {
  const db = testDatabase();
  const drafts = testDraftStore(noteDraft, db);
  const note = { ...emptyNote(), text: 'Vois avec @Karim', picked: [{ id: 'k', name: 'Karim' }] };
  await drafts.start().save(note);
  expect(await drafts.start().load()).toEqual(note);
  // The stored note bears the draft's id, which is how `isSaved` recognises that the draft is
  // done.
  await db.run(someRow(caseNotes, { id: note.id }));
  expect(await drafts.start().load()).toBeUndefined();
});
