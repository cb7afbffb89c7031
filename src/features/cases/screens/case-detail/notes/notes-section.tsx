/*
 * Shows the notes of a repair below the field for writing a new one. The composer stands outside
 * the list, so a note can be written while the list is still loading or has failed to load.
 */
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Settling } from '#core/ui/actions/settling.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { caseNotesProvider } from '../../../data/detail/case-notes.ts';
import { tabs } from '../texts.ts';
import { NoteComposer } from './note-composer.tsx';
import { NoteRow } from './note-row.tsx';
import { noNotes, notLoaded } from './texts.ts';

export function NotesSection({ caseId }: { caseId: string }) {
  const t = useText();
  return (
    <Section title={t(tabs.notes)} testId="case-notes">
      <Stack>
        <NoteComposer caseId={caseId} />
        <Notes caseId={caseId} />
      </Stack>
    </Section>
  );
}

function Notes({ caseId }: { caseId: string }) {
  const t = useText();
  const notes = useWatch(caseNotesProvider(caseId)).data;
  // Missing data means loading or failure, and NoDataView gets the same provider to tell them
  // apart. An empty list is truthy and goes on to the next check.
  if (!notes) {
    return (
      <NoDataView
        of={caseNotesProvider(caseId)}
        skeleton={{ variant: 'list', count: 2 }}
        failed={{ title: t(notLoaded), compact: true, retryTestId: 'case-notes-load-retry' }}
      />
    );
  }
  if (notes.length === 0) return <Note size="m">{t(noNotes)}</Note>;
  // The joined ids change when a note is added, removed or moved, but not when its text is edited.
  return (
    <Settling meaning={notes.map(({ id }) => id).join()}>
      <div>
        {notes.map((note) => (
          <NoteRow key={note.id} caseId={caseId} note={note} />
        ))}
      </div>
    </Settling>
  );
}
