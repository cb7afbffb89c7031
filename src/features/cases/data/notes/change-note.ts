import { caseNotes } from '#core/db/tables/case-notes.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import type { CaseNote } from '../detail/case-notes.ts';
import { writeCase } from '../write-case.ts';

type NoteOfCase = Pick<CaseNote, 'id'> & { readonly caseId: string };

/** Keeps a note above the others, or lets it go down again. */
export function pinNote(writer: SyncWriter, { id, caseId }: NoteOfCase, isPinned: boolean): Promise<void> {
  return writeCase(writer, caseId, (tx) => tx.update(caseNotes, id, { isPinned }));
}

export function deleteNote(writer: SyncWriter, { id, caseId }: NoteOfCase): Promise<void> {
  return writeCase(writer, caseId, (tx) => tx.delete(caseNotes, id));
}

const TIME_TO_REGRET = 15 * 60_000;

/** Whether a note was written by this member only just now: they can take it back without further rights. */
export function isOwnFreshNote(
  { authorId, createdAt }: Pick<CaseNote, 'authorId' | 'createdAt'>,
  userId: string | undefined,
  now: number,
): boolean {
  return userId !== undefined && authorId === userId && now - createdAt < TIME_TO_REGRET;
}
