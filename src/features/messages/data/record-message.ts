import { messages } from '#core/db/tables/messages.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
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
}

/** Notes what was said to whom. That the other program opened is all that is known: nobody tells of the delivery. */
export function recordMessage(tx: SyncTransaction, sent: Sent): Promise<string> {
  const { message, channel, transport, to, body, offline } = sent;
  return tx.create(messages, {
    customerId: message.customerId,
    caseId: message.caseId,
    messageTemplateId: message.texts[channel].id,
    event: message.event,
    locale: message.language,
    toAddress: to,
    status: 'opened_on_device',
    segments: channel === 'sms' ? smsCount(body) : null,
    sentAt: tx.now,
    userId: tx.actor.userId,
    channel,
    transport,
    body,
    offline,
  });
}

/** A message that waited has left from this device. */
export function markOpened(
  tx: SyncTransaction,
  id: string,
  how: { readonly transport: Transport; readonly offline: boolean },
): Promise<void> {
  const opened = { status: 'opened_on_device', sentAt: tx.now, userId: tx.actor.userId } as const;
  return tx.update(messages, id, { ...how, ...opened });
}

/** Nobody will send it. It stays in the history of the shop. One that a colleague has just sent is no longer there to be removed. */
export function cancelWaiting(tx: SyncTransaction, id: string): Promise<void> {
  return tx.update(messages, id, { status: 'cancelled' }, { seen: { status: 'queued' } });
}
