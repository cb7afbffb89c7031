import { caseNotes } from '#core/db/tables/case-notes.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { writeCase } from '../write-case.ts';
import { mentionedUsers } from './mentions.ts';

/** Adds a note that only the staff see; returns its id. */
export function addCaseNote(writer: SyncWriter, caseId: string, text: string): Promise<string> {
  const body = text.trim();
  return writeCase(writer, caseId, (tx, { customerId }) =>
    tx.create(caseNotes, { caseId, customerId, body, mentions: JSON.stringify(mentionedUsers(body)) }),
  );
}
