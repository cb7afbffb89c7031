/*
 * Lists the customer's timeline, one row for each entry, with its channel, event, outcome, time
 * and delivery status. The tab asks for a limited number of entries and lets usePortion ask for
 * more through the same provider function. TabList handles loading, failure and the empty case,
 * and each row leads to its repair when the entry has one.
 */
import { mdiAccountGroupOutline } from '@mdi/js';
import { contactChannels, contactOutcomes, messageEvents } from '#core/codes/contacts.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { casePath } from '#features/cases/index.ts';
import { contactIcons } from '../../../components/contact-icons.ts';
import {
  type CustomerTimelineEntry,
  customerTimelineProvider,
  type MessageStatus,
} from '../../../data/customer-timeline.ts';
import { noContacts, noContactsHint } from '../texts.ts';
import { TabList } from './tab-list.tsx';

/** The words for each status of a message. Waiting messages are not listed. */
const statuses: Readonly<Partial<Record<MessageStatus, Text>>> = {
  opened_on_device: text("Ouvert sur l'appareil", 'Opened on the device', 'فُتح على الجهاز'),
  sent: text('Envoyé', 'Sent', 'أُرسل'),
  delivered: text('Remis', 'Delivered', 'تم التسليم'),
  read: text('Lu', 'Read', 'مقروء'),
  failed: text('Échec', 'Failed', 'فشل'),
};

/**
 * The limit of the first request.
 */
const FIRST = 500;

export function ContactsTab({ customerId }: { customerId: string }) {
  // Builds the provider for a given limit. TabList and usePortion both start from FIRST, so the
  // loading and error views describe the same request that feeds the rows.
  const provider = (limit: number) => customerTimelineProvider({ customerId, limit });
  return (
    <TabList
      name="customer-contacts"
      of={provider(FIRST)}
      rows={usePortion(FIRST, provider)}
      empty={{ icon: mdiAccountGroupOutline, title: noContacts, message: noContactsHint }}
    >
      {(entry) => <Contact key={entry.id} entry={entry} />}
    </TabList>
  );
}

function Contact({ entry }: { entry: CustomerTimelineEntry }) {
  const t = useText();
  const format = useFormats();
  const wayTo = useWayTo();
  const { id, channel, event, outcome, at, caseId, caseReference, userName, note, status } = entry;
  // Event and outcome can be absent. They then stay in the array as empty values, and joinFacts
  // receives the array as it is.
  const what = [
    t(contactChannels.labels[channel]),
    event && t(messageEvents.labels[event]),
    outcome && t(contactOutcomes.labels[outcome]),
  ];
  const facts = [format.dateTime(at), caseReference, userName];
  // No status and a status without words in the table both give undefined, and the row then ends
  // without a note.
  const state = status === null ? undefined : statuses[status];
  // The second line of the detail exists only if the note has more than blanks: a note of three
  // spaces trims to an empty string and is filtered out. A note that is shown keeps its own
  // spacing. Without a case id no path is built and the row has no press handler.
  return (
    <SectionRow
      start={<Icon path={contactIcons[channel]} />}
      label={joinFacts(what)}
      detail={[joinFacts(facts), note?.trim() && note].filter(Boolean).join('\n')}
      end={state && (status === 'failed' ? <Note tone="danger">{t(state)}</Note> : <Note>{t(state)}</Note>)}
      onPress={caseId ? wayTo(casePath(caseId)) : undefined}
      testId={`customer-contact-${id}`}
    />
  );
}
