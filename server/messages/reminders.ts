import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { DAY } from '#core/time/durations.ts';
import { uncollectedDaysSetting } from '#features/cases/data/index.ts';
import {
  channelTo,
  defaultChannelSetting,
  type MessageShop,
  messageModes,
  type PreparedMessage,
  prepareMessage,
  smsCount,
} from '#features/messages/data/index.ts';
import type { ServerContext } from '../context.ts';
import { inShop } from '../in-shop.ts';
import { notify, staffConcernedBy } from '../notifications/notify.ts';
import * as texts from '../notifications/texts.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { readMessageShop } from './message-shop.ts';
import { readGateway } from './sms-gateway.ts';

/** Repairs that have been ready for longer get no reminder: the shop has called the customer by then, or given up. */
const LATEST = 30 * DAY;

/**
 * Reminds customers who have not collected their device for a while, once for each time it became ready. As many
 * reminders as the shop's quota allows are sent by SMS. The others wait for the staff.
 */
export async function writeReminders(
  context: ServerContext,
  tenantId: string,
  origin: string,
): Promise<number> {
  const { now, log } = context;
  const sent: string[] = [];
  const waiting = await inShop(context, tenantId, async (shop) => {
    const { tx } = shop;
    const settings = await readTenantSettings(tx, tenantId);
    if (messageModes.uncollected_reminder.of(settings) !== 'automatic') return 0;
    const latest = now() - uncollectedDaysSetting.of(settings) * DAY;
    const forgotten = await shop.find(
      cases,
      sql`status = 'ready_for_pickup' AND NOT is_demo AND ready_at BETWEEN ${latest - LATEST} AND ${latest}
          AND NOT EXISTS (SELECT 1 FROM ${messages} m WHERE m.case_id = ${cases}.id
            AND m.event = 'uncollected_reminder' AND m.created_at >= ${cases}.ready_at)`,
    );
    const messageShop = await readMessageShop(tx, tenantId, origin);
    let { enabled, remaining } = await readGateway(tx, tenantId, now());
    const wasOpen = enabled && remaining > 0;
    await renewWaiting(shop, messageShop);
    let left = 0;
    for (const { id: caseId } of forgotten) {
      const wanted = { caseId, event: 'uncollected_reminder', now: now() } as const;
      const message = await prepareMessage(tx, messageShop, wanted);
      const toAddress = message?.recipients[0];
      if (!message || !toAddress) continue;
      const segments = smsCount(message.texts.sms.body);
      const isSent = enabled && segments <= remaining;
      const wording = await wordingFor(
        tx,
        message,
        toAddress,
        isSent ? 'sms' : defaultChannelSetting.of(settings),
      );
      await shop.create(messages, {
        caseId,
        toAddress,
        customerId: message.customerId,
        event: message.event,
        locale: message.language,
        status: 'queued',
        ...wording,
        ...(isSent && { transport: 'gateway_sms', status: 'sent', sentAt: now() }),
      });
      if (isSent) {
        remaining -= segments;
        sent.push(`SMS to ${toAddress}: ${wording.body}`);
      } else left++;
    }
    if (left > 0) {
      await notify(shop, await staffConcernedBy(shop, 'uncollected_reminders_due'), {
        event: 'uncollected_reminders_due',
        subject: String(now()),
        title: texts.remindersDue,
        body: texts.remindersWhere,
        values: { count: left },
        link: { type: 'messages_to_send' },
      });
    }
    if (wasOpen && left > 0) {
      await notify(shop, await staffConcernedBy(shop, 'sms_quota_reached'), {
        event: 'sms_quota_reached',
        subject: new Date(now()).toISOString().slice(0, 7),
        title: texts.quotaReached,
        body: texts.quotaReachedHint,
      });
    }
    return left;
  });
  for (const line of sent) log(line);
  return waiting;
}

/** Brings reminders that wait for the staff up to date: they say for how many days the device has been ready. */
async function renewWaiting(shop: ShopWriter, messageShop: MessageShop): Promise<void> {
  const { tx, now } = shop;
  const waiting = sql`status = 'queued' AND event = 'uncollected_reminder' AND case_id IS NOT NULL`;
  for (const { id, caseId, toAddress, channel, body } of await shop.find(messages, waiting)) {
    const wanted = { caseId: caseId!, event: 'uncollected_reminder', now } as const;
    const message = await prepareMessage(tx, messageShop, wanted);
    if (!message) continue;
    const wording = await wordingFor(tx, message, toAddress, channel === 'sms' ? 'sms' : 'whatsapp');
    if (wording.body !== body || wording.channel !== channel) await shop.update(messages, id, wording);
  }
}

/** What a message says to this phone, and how the staff send it there. */
async function wordingFor(
  read: Reader,
  { customerId, texts }: PreparedMessage,
  phone: string,
  wanted: keyof PreparedMessage['texts'],
) {
  const channel = await channelTo(read, { customerId, phone }, wanted);
  const { id: messageTemplateId, body } = texts[channel];
  const isSms = channel === 'sms';
  const transport = isSms ? 'device_sms_intent' : 'whatsapp_link';
  return { channel, transport, messageTemplateId, body, segments: isSms ? smsCount(body) : null } as const;
}
