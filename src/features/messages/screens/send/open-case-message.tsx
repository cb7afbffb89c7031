import type { MessageEvent } from '#core/codes/contacts.ts';
import type { Container } from '#core/providers/index.ts';
import { untilRead } from '#core/providers/until-read.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { defaultChannelSetting, type MessageChannel } from '../../data/message-settings.ts';
import { caseMessageProvider } from '../../data/prepare/case-message.ts';
import { receivedMoneyProvider } from '../../data/prepare/received-money.ts';
import { SendMessageSheet } from './send-message-sheet.tsx';

/**
 * Opens a message to the customer of a repair. Resolves to the id of the sent message, or undefined if it was not sent.
 *
 *     await openCaseMessage(container, repair.id, 'ready_for_pickup');
 */
export async function openCaseMessage(
  container: Container,
  caseId: string,
  event: MessageEvent,
  channel: MessageChannel = container.read(defaultChannelSetting),
): Promise<string | undefined> {
  // The money decides which kinds of messages are offered: one that came in later would push the others aside.
  await untilRead(container, [receivedMoneyProvider(caseId), caseMessageProvider({ caseId, event })]);
  return showModal<string>(container, <SendMessageSheet caseId={caseId} event={event} channel={channel} />);
}
