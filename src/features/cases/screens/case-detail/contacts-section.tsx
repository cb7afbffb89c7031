/*
 * Lists the contacts recorded for one repair, with a button to log another. The contacts are
 * watched by the repair's id and turned into rows in the order in which they arrive. Whoever may
 * not edit repairs, or looks at a closed one, still gets the list but not the button.
 */
import { mdiPhonePlusOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { contactChannels, contactOutcomes } from '#core/codes/contacts.ts';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { contactIcons } from '#features/customers/index.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { caseContactsProvider } from '../../data/detail/case-contacts.ts';
import { openContact } from '../moves/contact/open-contact.tsx';
import { callBackOn, logContact, noContacts, tabs } from './texts.ts';

/** All contacts with the customer about a repair, and all attempts. */
export function ContactsSection({ repair }: { repair: CaseSummary }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  // False hides the button, since `action` then receives false instead of an object.
  const mayLog = useWatch(currentPermissionsProvider).has('cases.edit') && !isClosedStatus(repair.status);
  // Undefined while there is no data. `undefined === 0` is false, so the text for an empty list
  // waits until the list is known to be empty.
  const contacts = useWatch(caseContactsProvider(repair.id)).data;
  // The detail of a row has up to two lines: when to call back, then the note. Missing ones are
  // filtered out before joining, so a contact with only a note does not start with a blank line.
  return (
    <Section
      title={t(tabs.contacts)}
      action={
        mayLog && {
          label: t(logContact),
          icon: mdiPhonePlusOutline,
          intent: 'communicate',
          onPress: () => openContact(container, repair),
          testId: 'case-contact-log',
        }
      }
      empty={contacts?.length === 0 && t(noContacts)}
      testId="case-contacts"
    >
      {contacts?.map(({ id, channel, outcome, occurredAt, note, callbackAt }) => (
        <SectionRow
          key={id}
          start={<Icon path={contactIcons[channel]} />}
          label={joinFacts([t(contactChannels.labels[channel]), t(contactOutcomes.labels[outcome])])}
          detail={[
            callbackAt !== null && t(callBackOn, { date: format.dateTime(callbackAt) }),
            note && inOwnDirection(note),
          ]
            .filter(Boolean)
            .join('\n')}
          end={format.date(occurredAt)}
          testId={`case-contact-${id}`}
        />
      ))}
    </Section>
  );
}
