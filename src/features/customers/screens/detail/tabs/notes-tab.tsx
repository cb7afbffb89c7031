import { mdiNoteTextOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { CustomerProfile } from '../../../data/customer-profile.ts';
import { noNotes } from '../texts.ts';
import styles from './notes-tab.module.css';

const addFromEdit = text(
  'Ajoutez une note depuis « Modifier ».',
  'Add a note from "Edit".',
  'أضف ملاحظة من «تعديل».',
);

export function NotesTab({ customer: { notes } }: { customer: CustomerProfile }) {
  const t = useText();
  if (!notes) return <StateView icon={mdiNoteTextOutline} title={t(noNotes)} message={t(addFromEdit)} />;
  return (
    <Section>
      <p dir="auto" className={styles.notes}>
        {notes}
      </p>
    </Section>
  );
}
