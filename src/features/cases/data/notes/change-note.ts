import { caseNotes } from '#core/db/tables/case-notes.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '../change-case.ts';
import type { CaseNote } from '../detail/case-notes.ts';

type NoteOfCase = Pick<CaseNote, 'id'> & { readonly caseId: string };

/** Pins a note above the others, or unpins it. */
export function pinNote(tx: SyncTransaction, { id, caseId }: NoteOfCase, isPinned: boolean): Promise<void> {
  return changeCase(tx, caseId, () => tx.update(caseNotes, id, { isPinned }));
}

export function deleteNote(tx: SyncTransaction, { id, caseId }: NoteOfCase): Promise<void> {
  return changeCase(tx, caseId, () => tx.delete(caseNotes, id));
}

const TIME_TO_REGRET = 15 * 60_000;

/** Whether a member wrote this note only moments ago. They may still delete it without any other right. */
export function isOwnFreshNote(
  { authorId, createdAt }: Pick<CaseNote, 'authorId' | 'createdAt'>,
  userId: string | undefined,
  now: number,
): boolean {
  return userId !== undefined && authorId === userId && now - createdAt < TIME_TO_REGRET;
}
