/*
 * Describes how one ticket looks in the support list, as table columns or as a single card. Both
 * forms build the ticket's name with the same helper, take the status wording from statusName and
 * show the unread count in the same badge. They also share one test id pattern, so a test finds a
 * ticket in either layout.
 */
import { ticketCategories } from '#core/codes/support.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { status } from '#core/l10n/words.ts';
import { CountBadge } from '#core/ui/feedback/count-badge.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { statusName, type Ticket } from '../../data/ticket.ts';
import * as words from '../../texts.ts';
import * as texts from './texts.ts';

/**
 * This array is built once, outside any component, so it cannot hold translated strings. Titles
 * stay as texts, and cells translate themselves through Words when they render.
 */
export const ticketColumns: readonly Column<Ticket>[] = [
  {
    key: 'subject',
    title: words.subject,
    value: (ticket) => (
      <span data-testid={`support-ticket-${ticket.id}`}>
        <UserText>{nameOf(ticket)}</UserText>
      </span>
    ),
    share: 3,
    minWidth: 240,
  },
  {
    key: 'category',
    title: words.category,
    value: ({ category }) => <Words of={ticketCategories.labels[category]} />,
    share: 1,
    minWidth: 140,
  },
  {
    key: 'status',
    title: status,
    value: (ticket) => <Words of={statusName(ticket.status)} />,
    share: 1,
    minWidth: 120,
  },
  {
    key: 'unread',
    title: texts.unreadAnswers,
    hideTitle: true,
    value: ({ unreadCount }) => <CountBadge count={unreadCount} place="line" />,
    align: 'end',
    width: 64,
  },
];

export function TicketCard({ ticket }: { ticket: Ticket }) {
  const t = useText();
  return (
    <ListCard
      title={nameOf(ticket)}
      details={t(statusName(ticket.status))}
      end={<CountBadge count={ticket.unreadCount} place="line" />}
      testId={`support-ticket-${ticket.id}`}
    />
  );
}

/**
 * The number is isolated so that right-to-left text around it cannot move the # sign or the
 * digits. Ticket 42 with the subject Printer reads "#42 · Printer".
 */
const nameOf = ({ number, subject }: Ticket) => `${isolate(`#${number}`)} · ${subject}`;

/**
 * Exists because useText is a hook and the value functions of the columns are not components.
 * Rendering this element gives the hook a valid place to run.
 */
function Words({ of }: { of: Text }) {
  return useText()(of);
}
