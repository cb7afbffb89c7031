import { messages } from '#core/db/tables/messages.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { MessageChannel } from './message-settings.ts';
import type { PreparedMessage } from './prepare/prepare-message.ts';
import { smsCount } from './sms-length.ts';

/** How a message leaves this device: by another program, or as copied text. */
export type Transport = 'device_sms_intent' | 'whatsapp_link' | 'copy';

interface Sent {
  readonly message: PreparedMessage;
  readonly channel: MessageChannel;
  readonly transport: Transport;
  readonly to: string;
  /** The text as it was sent, with all changes by the user. */
  readonly body: string;
  readonly offline: boolean;
}

/**
 * Records a message to a customer. Its status only says that the other program was opened, because nobody reports
 * whether it was delivered.
 */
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

/** Marks a queued message as sent from this device. */
export function markOpened(
  tx: SyncTransaction,
  id: string,
  how: { readonly transport: Transport; readonly offline: boolean },
): Promise<void> {
  const opened = { status: 'opened_on_device', sentAt: tx.now, userId: tx.actor.userId } as const;
  return tx.update(messages, id, { ...how, ...opened });
}

/** Cancels a queued message, which stays in the history. Refused if a colleague has already sent it. */
export function cancelWaiting(tx: SyncTransaction, id: string): Promise<void> {
  return tx.update(messages, id, { status: 'cancelled' }, { seen: { status: 'queued' } });
}
