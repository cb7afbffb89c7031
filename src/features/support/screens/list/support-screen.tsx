/*
 * Shows the user's support tickets in a list, with contact details and an optional note above it.
 * Data comes from two providers: the tickets, watched directly for their count and error and also
 * turned into the list, and the contact details, which are only refreshed here. Opening a ticket
 * or writing a new one pushes another page, waits until it is popped, then loads the list again.
 */
import { mdiFaceAgent, mdiPlus } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { couldNotLoadData } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useLoadedList } from '#core/shop/use-loaded-list.ts';
import { OnlineErrorView } from '#core/ui/feedback/online-error-view.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { mostTickets, supportContactProvider, supportTicketsProvider } from '../../data/support-api.ts';
import type { Ticket } from '../../data/ticket.ts';
import { newTicketPath, ticketPath } from '../../paths.ts';
import * as words from '../../texts.ts';
import { ContactCard } from './contact-card.tsx';
import * as texts from './texts.ts';
import { TicketCard, ticketColumns } from './ticket-columns.tsx';

/** The shop's tickets, and other ways to reach support. */
export function SupportScreen() {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const navigator = useNavigator();
  const tickets = useWatch(supportTicketsProvider);
  // The search text is constant and the callback returns true for every ticket, so this screen
  // narrows nothing down.
  const list = useLoadedList(supportTicketsProvider, { search: '' }, () => true);
  // While the tickets have no data the length counts as 0, so no note appears during loading. A
  // list that is exactly full counts as cut, because its length cannot tell whether older tickets
  // exist.
  const isCut = (tickets.data?.length ?? 0) >= mostTickets;

  // Pulling to refresh and the retry button of the error view both end here, so contact details
  // and tickets are renewed together.
  function reload() {
    container.refresh(supportContactProvider);
    list.retry();
  }

  // The push settles when the ticket page is left. The list is loaded again then, since reading,
  // replying or closing may have changed the status or the unread count.
  async function open(id: string) {
    await navigator.push(ticketPath(id));
    list.retry();
  }

  // NewTicketScreen pops with the created ticket, which goes straight on to its conversation.
  // Leaving that form without sending yields no ticket, and the user stays on the list.
  async function write() {
    const ticket = await navigator.push<Ticket>(newTicketPath);
    list.retry();
    if (ticket) await open(ticket.id);
  }

  return (
    <ListPage
      name="support"
      // Hides the number of tickets, which is of no use here.
      list={{ ...list, totals: undefined }}
      title={t(words.support)}
      primary={{ label: t(words.newTicket), icon: mdiPlus, onPress: write, testId: 'support-new' }}
      totals={
        <Stack gap={2}>
          <ContactCard />
          {isCut && <Note>{t(texts.latestOnly, { count: format.quantity(mostTickets) })}</Note>}
        </Stack>
      }
      columns={ticketColumns}
      card={(ticket) => <TicketCard ticket={ticket} />}
      onOpen={({ id }) => open(id)}
      onRefresh={async () => reload()}
      empty={{ icon: mdiFaceAgent, title: t(texts.noTickets) }}
      loadFailed={
        <OnlineErrorView
          error={tickets.status === 'error' && tickets.error}
          title={t(couldNotLoadData)}
          offline={t(words.needsInternet)}
          onRetry={reload}
          name="support"
        />
      }
    />
  );
}

// These are the same two sources that reload renews, so a further source on this screen belongs in
// both places.
SupportScreen.reads = () => [supportTicketsProvider, supportContactProvider];
