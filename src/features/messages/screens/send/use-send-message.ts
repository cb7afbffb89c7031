/*
 * Gives the send sheet its one action for all transports. The action hands the text to
 * `letMessageOut`, together with a callback that writes the record in a transaction, and the id
 * that comes back closes the sheet.
 */
import { useContainer } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { letMessageOut } from '../../components/let-message-out.ts';
import type { MessageChannel } from '../../data/message-settings.ts';
import type { PreparedMessage } from '../../data/prepare/prepare-message.ts';
import { recordMessage, type Transport } from '../../data/record-message.ts';

interface Outgoing {
  to: string | undefined;
  body: string;
  /**
   * Recorded next to the transport, because the two can differ: a copied text has the transport
   * “copy” but still belongs to a channel.
   */
  channel: MessageChannel;
}

/** Sends the message, records it, and closes the sheet. */
export function useSendMessage(message: PreparedMessage | undefined, { to, body, channel }: Outgoing) {
  const container = useContainer();
  const close = useClose<string>();
  return useAction(
    async (transport: Transport) => {
      // Undefined means that nothing was sent. The second callback closes the sheet only if it
      // gets an id, so the sheet stays open.
      if (!message || to === undefined) return undefined;
      return letMessageOut(container, { transport, to, body }, (sent) =>
        container
          .read(syncWriterProvider)
          .transaction(recordMessage, { ...sent, message, channel, transport, to, body }),
      );
    },
    (id) => id !== undefined && close(id),
  );
}
