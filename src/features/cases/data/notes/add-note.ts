/*
 * Stores a staff note within the caller's transaction, by way of `changeCase`, which hands over
 * the customer id that the note also bears.
 */
import { newId } from '#core/data/new-id.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '../change-case.ts';
import { mentionedUsers } from './mentions.ts';

/** Adds a note that only the staff see; returns its id. */
export function addCaseNote(
  tx: SyncTransaction,
  caseId: string,
  text: string,
  id = newId(),
): Promise<string> {
  const body = text.trim();
  // Kept as JSON text; a note that mentions nobody holds `[]`.
  const mentions = JSON.stringify(mentionedUsers(body));
  return changeCase(tx, caseId, ({ customerId }) =>
    tx.create(caseNotes, { caseId, customerId, body, mentions }, { id }),
  );
}
