import { useContainer } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { letMessageOut } from '../../components/let-message-out.ts';
import { markOpened } from '../../data/record-message.ts';
import type { WaitingMessage } from '../../data/waiting-messages.ts';

/** Sends a queued message, which then disappears from the list. */
export function useSendWaiting() {
  const container = useContainer();
  return useAction((message: WaitingMessage) =>
    letMessageOut(container, message, (sent) =>
      container
        .read(syncWriterProvider)
        .transaction(markOpened, message.id, { ...sent, transport: message.transport }),
    ),
  );
}
