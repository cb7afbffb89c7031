import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { caseNotesProvider } from '../../../data/detail/case-notes.ts';
import { tabs } from '../texts.ts';
import { NoteComposer } from './note-composer.tsx';
import { NoteRow } from './note-row.tsx';
import { noNotes, notLoaded } from './texts.ts';

/** What the team tells each other of a repair. */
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
  const container = useContainer();
  const { status, data: notes } = useWatch(caseNotesProvider(caseId));
  if (!notes) {
    return status === 'error' ? (
      <LoadErrorView
        title={t(notLoaded)}
        compact
        onRetry={() => container.refresh(caseNotesProvider(caseId))}
        retryTestId="case-notes-load-retry"
      />
    ) : (
      <Skeleton variant="list" count={2} padding={0} />
    );
  }
  if (notes.length === 0) return <Note size="m">{t(noNotes)}</Note>;
  return (
    <div>
      {notes.map((note) => (
        <NoteRow key={note.id} caseId={caseId} note={note} />
      ))}
    </div>
  );
}
