/*
 * Shows the notes in a customer's profile, or a placeholder if there are none. It only reads: the
 * placeholder points to the edit page, and only for members who can use it.
 */
import { mdiNoteTextOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { CustomerProfile } from '../../../data/customer-profile.ts';
import { isKnown } from '../../customer-actions.ts';
import { noNotes } from '../texts.ts';
import styles from './notes-tab.module.css';

const addFromEdit = text(
  'Ajoutez une note depuis « Modifier ».',
  'Add a note from "Edit".',
  'أضف ملاحظة من «تعديل».',
);

export function NotesTab({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const { notes } = customer;
  // These are the conditions of the `edit` action, so the hint never names a button that the page
  // withholds.
  const mayAdd = useWatch(currentPermissionsProvider).has('customers.manage') && isKnown(customer);
  // Null and an empty string both count as no notes.
  if (!notes) {
    return (
      <StateView icon={mdiNoteTextOutline} title={t(noNotes)} {...(mayAdd && { message: t(addFromEdit) })} />
    );
  }
  // With `dir="auto"` the browser takes the direction from the text itself, whatever the language
  // of the interface.
  return (
    <Section>
      <p dir="auto" className={styles.notes}>
        {notes}
      </p>
    </Section>
  );
}
