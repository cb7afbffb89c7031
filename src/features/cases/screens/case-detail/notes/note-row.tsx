/*
 * Renders one note of a repair as a row, with the buttons that pin or delete it. The row splits
 * the body into plain text and mentions, and joins the author, the time and the note's states into
 * one line of detail. The buttons work out for themselves what the current member may do, from the
 * watched permissions, session and time. Both changes go through the sync writer as transactions,
 * and a deletion asks for confirmation first.
 */
import { mdiDeleteOutline, mdiPin, mdiPinOutline } from '@mdi/js';
import { currentPermissionsProvider, syncSessionProvider } from '#core/auth/session.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { nowProvider } from '#core/time/now.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { CaseNote } from '../../../data/detail/case-notes.ts';
import { deleteNote, isOwnFreshNote, pinNote } from '../../../data/notes/change-note.ts';
import { splitMentions } from '../../../data/notes/mentions.ts';
import { offline } from '../texts.ts';
import styles from './notes.module.css';
import * as texts from './texts.ts';

interface NoteRowProps {
  caseId: string;
  note: CaseNote;
}

/** A note with its author, and the actions that this member has on it. */
export function NoteRow({ caseId, note }: NoteRowProps) {
  const t = useText();
  const format = useFormats();
  const { id, body, createdAt, authorName, editedAt, isPinned, isUnsynced } = note;
  // A state that does not hold leaves false in this list, so joinFacts has to accept such entries.
  // A note without an author name is shown as coming from the team.
  const facts = [
    authorName ?? t(texts.team),
    format.dateTime(createdAt),
    editedAt !== null && t(texts.edited),
    isPinned && t(texts.pinned),
    isUnsynced && t(offline),
  ];
  return (
    <SectionRow
      label={
        <span dir="auto" className={styles.body}>
          {splitMentions(body).map(({ text, userId }, index) =>
            userId ? (
              // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text have no other name than their place
              <bdi key={index} className={styles.mention}>
                {text}
              </bdi>
            ) : (
              text
            ),
          )}
        </span>
      }
      detail={joinFacts(facts)}
      end={<NoteActions caseId={caseId} note={note} />}
      testId={`case-note-${id}`}
    />
  );
}

function NoteActions({ caseId, note }: NoteRowProps) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  // Without a session the user id is undefined, and isOwnFreshNote is called with that.
  const userId = useWatch(syncSessionProvider)?.userId;
  // Watched, since the right to delete one's own note depends on the time as well as on the
  // author.
  const now = useWatch(nowProvider);
  const { id, isPinned } = note;
  // The new state is the opposite of the one rendered: a pinned note sends false, an unpinned one
  // true.
  const pinning = useAction(
    () => container.read(syncWriterProvider).transaction(pinNote, { id, caseId }, !isPinned),
    undefined,
    { failed: texts.notSaved },
  );
  const deleting = useAction(
    async () => {
      // The label of the delete button serves again as the label of the confirming button.
      const { title, message, label: confirmLabel } = texts.deletion;
      const question = { title: t(title), message: t(message), confirmLabel: t(confirmLabel) };
      // A declined question ends the action here without a write, so it does not count as a
      // failure.
      if (await confirmDanger(container, question)) {
        await container.read(syncWriterProvider).transaction(deleteNote, { id, caseId });
      }
    },
    undefined,
    { failed: texts.deletion.failed },
  );
  return (
    <>
      {permissions.has('cases.edit') && (
        <IconButton
          label={t(isPinned ? texts.unpin : texts.pin)}
          icon={isPinned ? mdiPin : mdiPinOutline}
          size="m"
          onPress={pinning.run}
          testId={`case-note-pin-${id}`}
        />
      )}
      {(permissions.has('cases.delete') || isOwnFreshNote(note, userId, now)) && (
        <IconButton
          label={t(texts.deletion.label)}
          icon={mdiDeleteOutline}
          size="m"
          onPress={deleting.run}
          testId={`case-note-delete-${id}`}
        />
      )}
    </>
  );
}
