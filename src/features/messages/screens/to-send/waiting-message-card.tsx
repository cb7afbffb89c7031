/*
 * Shows one waiting message with its customer, facts and text, and offers to open the repair,
 * remove the message or send it. Sending and removing are separate actions, and the card changes
 * nothing itself: both write through the sync writer, and the list follows the queue. Removing
 * asks for confirmation, while sending starts at once.
 */
import { mdiChatOutline, mdiClose, mdiMessageTextOutline, mdiSend } from '@mdi/js';
import { messageEvents } from '#core/codes/contacts.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { open, remove, send } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWayTo } from '#core/navigation/way-to.ts';
import { useContainer } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Card } from '#core/ui/layout/card.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { casePath } from '#features/cases/index.ts';
import { cancelWaiting } from '../../data/record-message.ts';
import type { WaitingMessage } from '../../data/waiting-messages.ts';
import { removeMessage, willNotBeSent } from './texts.ts';
import { useSendWaiting } from './use-send-waiting.ts';
import styles from './waiting-message-card.module.css';

export function WaitingMessageCard({ message }: { message: WaitingMessage }) {
  const t = useText();
  const format = useFormats();
  // The same hook as behind the page's button, so a tap here also checks first whether a colleague
  // has been quicker.
  const sending = useSendWaiting();
  // Takes the whole list of ids, whereas `id` alone serves for the key and the test ids. Passing
  // just `id` would leave any others waiting.
  const removal = useRemoval(message.ids);
  // `event` can be missing; the heading then shows the customer's name alone.
  const { id, event, customerName, caseReference, to, createdAt, body, channel } = message;
  const facts = [caseReference, format.phone(to), format.date(createdAt)];
  return (
    <Card testId={`to-send-${id}`}>
      <Stack>
        <h2 className={styles.title}>
          <Icon path={channel === 'sms' ? mdiMessageTextOutline : mdiChatOutline} />
          <span>
            <bdi>{customerName}</bdi>
            {event && ` · ${t(messageEvents.labels[event])}`}
          </span>
        </h2>
        <Note>{joinFacts(facts)}</Note>
        <p dir="auto" className={styles.body}>
          {body}
        </p>
        <div className={styles.actions}>
          <OpenRepair message={message} />
          <IntentButton
            label={t(remove)}
            icon={mdiClose}
            intent="neutral"
            variant="transparent"
            size="m"
            onPress={removal.run}
            testId={`to-send-drop-${id}`}
          />
          <IntentButton
            label={t(send)}
            icon={mdiSend}
            intent="communicate"
            variant="subtle"
            size="m"
            loading={sending.busy}
            onPress={() => sending.run(message)}
            testId={`to-send-send-${id}`}
          />
        </div>
      </Stack>
    </Card>
  );
}

/**
 * Leads to the repair that the message is about, and renders nothing if there is no way to it.
 */
function OpenRepair({ message: { caseId, caseReference } }: { message: WaitingMessage }) {
  const t = useText();
  const wayTo = useWayTo();
  // Yields the handler from `wayTo`, or the first falsy value on the way. One check below thus
  // covers a message without a repair, a repair without a reference, and a path for which `wayTo`
  // gives nothing.
  const onPress = caseId && caseReference && wayTo(casePath(caseId));
  if (!onPress) return null;
  return <IntentButton label={t(open)} intent="neutral" variant="transparent" size="m" onPress={onPress} />;
}

/**
 * Returns an action that asks first and then cancels the messages with these ids.
 */
function useRemoval(ids: readonly string[]) {
  const t = useText();
  const container = useContainer();
  return useAction(async () => {
    const question = { title: t(removeMessage), message: t(willNotBeSent), confirmLabel: t(remove) };
    // If the user declines, nothing is written and the message stays in the queue. After a yes,
    // all ids go into a single transaction instead of one for each.
    if (await confirmDanger(container, question))
      await container.read(syncWriterProvider).transaction(cancelWaiting, ids);
  });
}
