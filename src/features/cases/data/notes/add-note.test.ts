/*
 * Adds a note to a repair that was just taken in, and checks the stored row: trimmed text,
 * mentions and a customer.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { saveIntake } from '../intake/save-intake.ts';
import { addCaseNote } from './add-note.ts';

it('notes who is mentioned, each once', async () => {
  const { db, writer } = testWriter();
  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = { id: 'case', customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  const karim = '0197a000-0000-7000-8000-0000000000aB';
  // One id appears in two spellings and must be stored once, in lower case. `user:5` lacks the 36
  // characters of an id, so it stays plain text.
  const text = ` @[Karim](user:${karim}), vois avec @[K.](user:${karim.toLowerCase()}) et @[Zoé](user:5) `;
  await writer.transaction(addCaseNote, 'case', text);
  expect(await db.first(sql`SELECT * FROM ${caseNotes}`, caseNotes)).toMatchObject({
    body: text.trim(),
    mentions: JSON.stringify([karim.toLowerCase()]),
    customerId: expect.any(String),
  });
});
