import { soon } from '#core/api/answer-parts.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { letMessageOut } from '../../components/let-message-out.ts';
import { markOpened } from '../../data/record-message.ts';
import { type WaitingMessage, waitingMessagesProvider } from '../../data/waiting-messages.ts';
import { alreadySent } from './texts.ts';

/** Browsers open another program only soon after somebody has pressed a button. */
const LONGEST_WAIT_MS = 800;

/** Sends a queued message, which then disappears from the list. */
export function useSendWaiting() {
  const container = useContainer();
  return useAction(async ({ id }: WaitingMessage) => {
    // Colleagues go through the same list, from the same end.
    await hearOfOthers(container);
    const message = (await container.load(waitingMessagesProvider)).find((waiting) => waiting.id === id);
    if (!message) {
      showSnack(container, container.read(screenTextProvider)(alreadySent));
      return;
    }
    await letMessageOut(container, message, (sent) =>
      container.read(syncWriterProvider).transaction(markOpened, { ...message, ...sent }),
    );
    void hearOfOthers(container);
  });
}

/** Without a connection, nobody can know what colleagues have sent. */
async function hearOfOthers(container: Container): Promise<void> {
  if (!container.read(isOnlineProvider)) return;
  await soon(container.read(serverActionProvider).catchUp(), LONGEST_WAIT_MS).catch(() => {});
}
