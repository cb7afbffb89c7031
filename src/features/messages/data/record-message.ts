import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { messages } from '#core/db/tables/messages.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { previewLastContact } from './last-contacts.ts';
import type { MessageChannel } from './message-settings.ts';
import type { PreparedMessage } from './prepare/prepare-message.ts';
import { smsCount } from './sms-length.ts';
import { isWaitingReminder } from './waiting-reminders.ts';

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
export async function recordMessage(tx: SyncTransaction, sent: Sent): Promise<string> {
  const { message, channel, transport, to, body, offline } = sent;
  const waiting = await waitingRemindersAbout(tx, message);
  await markOpened(tx, { ids: waiting.map(({ id }) => id), ...sent });
  const own = waiting.find(({ caseId }) => caseId === message.caseId);
  if (own) return own.id;
  const id = await tx.create(messages, {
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
  await previewLastContact(tx, message.caseId);
  return id;
}

/** The reminders that nobody has to send any more after this message, as it says the same. */
async function waitingRemindersAbout(tx: SyncTransaction, { event, caseId, alsoAbout }: PreparedMessage) {
  if (event !== 'uncollected_reminder') return [];
  const told = sql`m.case_id IN ${[caseId, ...alsoAbout]}`;
  return tx.all(
    sql`SELECT m.id, m.case_id FROM ${messages} m WHERE ${isWaitingReminder} AND ${told}`,
    pick(messages, 'id', 'caseId'),
  );
}

interface Opened extends Pick<Sent, 'channel' | 'transport' | 'to' | 'body' | 'offline'> {
  readonly ids: readonly string[];
}

/** Marks a queued message as sent from this device, with the words and to the number that it was sent. */
export async function markOpened(tx: SyncTransaction, opened: Opened): Promise<void> {
  const { ids, channel, transport, to: toAddress, body, offline } = opened;
  const how = { channel, transport, toAddress, body, offline };
  for (const id of ids) {
    await tx.update(messages, id, {
      ...how,
      status: 'opened_on_device',
      sentAt: tx.now,
      userId: tx.actor.userId,
    });
  }
  const about = await tx.all(
    sql`SELECT DISTINCT case_id FROM ${messages} WHERE id IN ${ids} AND case_id IS NOT NULL`,
    pick(messages, 'caseId'),
  );
  for (const { caseId } of about) await previewLastContact(tx, caseId!);
}

/** Cancels a queued message, which stays in the history. Refused if a colleague has already sent it. */
export async function cancelWaiting(tx: SyncTransaction, ids: readonly string[]): Promise<void> {
  for (const id of ids)
    await tx.update(messages, id, { status: 'cancelled' }, { seen: { status: 'queued' } });
}
