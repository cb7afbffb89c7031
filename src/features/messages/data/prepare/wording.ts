/*
 * Settles the channel for one phone first, because the template, the transport and the count of
 * SMS parts all follow from it. If channelTo turns a wanted WhatsApp message into an SMS, the SMS
 * text is used.
 */
import type { Reader } from '#core/db/database.ts';
import type { MessageChannel } from '../message-settings.ts';
import { smsCount } from '../sms-length.ts';
import type { PreparedMessage } from './prepare-message.ts';
import { channelTo } from './recipients.ts';

/** What a waiting message says to this phone, and how the staff send it there. */
export async function wordingFor(
  read: Reader,
  { customerId, texts }: PreparedMessage,
  toAddress: string,
  wanted: MessageChannel,
) {
  const channel = await channelTo(read, { customerId, phone: toAddress }, wanted);
  const { id: messageTemplateId, body } = texts[channel];
  const isSms = channel === 'sms';
  const transport = isSms ? 'device_sms_intent' : 'whatsapp_link';
  const segments = isSms ? smsCount(body) : null;
  return { toAddress, channel, transport, messageTemplateId, body, segments } as const;
}
