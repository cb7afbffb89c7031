import { messages } from '#core/db/tables/messages.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import type { MessageChannel } from './message-settings.ts';
import type { PreparedMessage } from './prepare/prepare-message.ts';
import { smsCount } from './sms-length.ts';

/** How a message leaves this device: another program sends it, or somebody pastes it there. */
export type Transport = 'device_sms_intent' | 'whatsapp_link' | 'copy';

interface Sent {
  readonly message: PreparedMessage;
  readonly channel: MessageChannel;
  readonly transport: Transport;
  readonly to: string;
  /** As it went out, whatever was prepared. */
  readonly body: string;
  readonly offline: boolean;
  readonly now: number;
}

/** Notes what was said to whom. That the other program opened is all that is known: nobody tells of the delivery. */
export function recordMessage(writer: SyncWriter, sent: Sent): Promise<string> {
  const { message, channel, transport, to, body, offline, now } = sent;
  return writer.transaction((tx) =>
    (message.isSample ? tx.asServerData() : tx).create(messages, {
      customerId: message.customerId,
      caseId: message.caseId,
      messageTemplateId: message.texts[channel].id,
      event: message.event,
      locale: message.language,
      toAddress: to,
      status: 'opened_on_device',
      segments: channel === 'sms' ? smsCount(body) : null,
      sentAt: now,
      userId: tx.actor.userId,
      channel,
      transport,
      body,
      offline,
    }),
  );
}

/** A message that waited has left from this device. */
export function markOpened(
  writer: SyncWriter,
  id: string,
  how: { readonly transport: Transport; readonly offline: boolean; readonly now: number },
): Promise<void> {
  const { transport, offline, now } = how;
  return writer.transaction((tx) =>
    tx.update(messages, id, {
      transport,
      offline,
      sentAt: now,
      userId: tx.actor.userId,
      status: 'opened_on_device',
    }),
  );
}

/** Nobody will send it. It stays in the history of the shop. */
export function cancelWaiting(writer: SyncWriter, id: string): Promise<void> {
  return writer.update(messages, id, { status: 'cancelled' });
}
