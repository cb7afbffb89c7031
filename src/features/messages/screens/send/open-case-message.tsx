import type { MessageEvent } from '#core/codes/contacts.ts';
import type { Container } from '#core/providers/index.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { defaultChannelSetting, type MessageChannel } from '../../data/message-settings.ts';
import { SendMessageSheet } from './send-message-sheet.tsx';

/**
 * Opens a message to the customer of a repair. Resolves to the id of the sent message, or undefined if it was not sent.
 *
 *     await openCaseMessage(container, repair.id, 'ready_for_pickup');
 */
export function openCaseMessage(
  container: Container,
  caseId: string,
  event: MessageEvent,
  channel: MessageChannel = container.read(defaultChannelSetting),
): Promise<string | undefined> {
  return showModal<string>(container, <SendMessageSheet caseId={caseId} event={event} channel={channel} />);
}
