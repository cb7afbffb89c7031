/*
 * Shows the queue of waiting messages as cards, and a page button that sends the first of them.
 * The page and its list watch the same provider, so when a message leaves the queue, the next one
 * moves up to the button. Sending goes through `useSendWaiting`, which the cards use as well.
 */
import { mdiCloudOffOutline, mdiInboxOutline, mdiSend } from '@mdi/js';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { send } from '#core/l10n/messages.ts';
import { useWatch } from '#core/providers/react.tsx';
import { Settling } from '#core/ui/actions/settling.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { waitingMessageCountProvider, waitingMessagesProvider } from '../../data/waiting-messages.ts';
import { messagesToSend } from '../../texts.ts';
import { loadFailed, nothingToSend, toSend } from './texts.ts';
import { useSendWaiting } from './use-send-waiting.ts';
import { WaitingMessageCard } from './waiting-message-card.tsx';

/** Messages that the server could not send, the oldest first. Each can be sent from this device with one tap. */
export function MessagesToSendScreen() {
  const t = useText();
  const messages = useWatch(waitingMessagesProvider).data;
  const sending = useSendWaiting();
  // The list of repairs knows it already, and it decides about the room in a phone's bar.
  const expected = useWatch(waitingMessageCountProvider).data;
  // Undefined while the messages load and when there are none; the page then has no primary
  // button.
  const next = messages?.[0];
  return (
    <Page
      title={t(messagesToSend)}
      shortTitle={t(toSend)}
      count={messages?.length ?? expected}
      primary={
        next && {
          label: joinFacts([t(send), next.customerName]),
          icon: mdiSend,
          intent: 'communicate',
          loading: sending.busy,
          // Runs with the very message whose customer is named on the button. `useSendWaiting`
          // looks it up again by its id and, if it has gone meanwhile, says so rather than sending
          // the next one.
          onPress: () => sending.run(next),
          testId: 'to-send-next',
        }
      }
      maxWidth={800}
    >
      <Messages />
    </Page>
  );
}

// Names the providers that the screen watches. Keep the list in step with the `useWatch` calls
// above.
MessagesToSendScreen.reads = () => [waitingMessagesProvider, waitingMessageCountProvider];

function Messages() {
  const t = useText();
  const { data } = useWatch(waitingMessagesProvider);
  // Catches only missing data, during loading or after a failure. An empty list is truthy, so it
  // gets past this check to its own view below.
  if (!data) {
    return (
      <NoDataView
        of={waitingMessagesProvider}
        skeleton={{ variant: 'list', count: 6 }}
        failed={{ icon: mdiCloudOffOutline, title: t(loadFailed), testId: 'to-send-load-error' }}
      />
    );
  }
  if (data.length === 0) {
    return (
      <UnlessArriving>
        <StateView icon={mdiInboxOutline} title={t(nothingToSend)} testId="to-send-empty" />
      </UnlessArriving>
    );
  }
  // The joined ids change when a message comes, goes or moves, but not when only its content
  // changes. With the messages a and b the value is “a,b”, and once a has been sent it is “b”.
  return (
    <Settling meaning={data.map(({ id }) => id).join()}>
      <Stack testId="to-send-list">
        {data.map((message) => (
          <WaitingMessageCard key={message.id} message={message} />
        ))}
      </Stack>
    </Settling>
  );
}
