/*
 * Shows the first few events of a repair that are known here, without the paged timeline from the
 * server. `localTimeline` merges the history in the given detail with the watched moves and
 * contacts, so the list is drawn again when either of them changes.
 */
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { caseContactsProvider } from '../../../data/detail/case-contacts.ts';
import type { CaseDetail } from '../../../data/detail/case-detail.ts';
import { casePendingMovesProvider } from '../../../data/detail/pending-moves.ts';
import { localTimeline } from '../../../data/timeline/local-timeline.ts';
import { tabs } from '../texts.ts';
import { EventRow } from './event-row.tsx';
import { noEvents } from './texts.ts';

const SHOWN = 3;

/** The latest moves of a repair and contacts with its customer. */
export function LatestEvents({ detail: { summary, history } }: { detail: CaseDetail }) {
  const t = useText();
  // Until a provider has data, an empty list stands in for it.
  const moves = useWatch(casePendingMovesProvider(summary.id)).data ?? [];
  const contacts = useWatch(caseContactsProvider(summary.id)).data ?? [];
  // The cut relies on `localTimeline` putting the newest events first. Notes and payments are not
  // passed in, so they take none of the places.
  const events = localTimeline({ history, moves, contacts }).slice(0, SHOWN);
  return (
    <Section title={t(tabs.timeline)} empty={events.length === 0 && t(noEvents)} testId="case-timeline">
      {events.map((event) => (
        <EventRow key={event.id} event={event} />
      ))}
    </Section>
  );
}
