import { groupBy } from '#core/data/group-by.ts';
import { every, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { DAY } from '#core/time/durations.ts';
import { uncollectedDaysSetting } from '#features/cases/data/index.ts';
import {
  defaultChannelSetting,
  findRecipients,
  hasHeardSince,
  type MessageShop,
  messageModes,
  prepareMessage,
  smsCount,
  wordingFor,
} from '#features/messages/data/index.ts';
import type { ServerContext } from '../context.ts';
import { inShop } from '../in-shop.ts';
import { notify, staffConcernedBy } from '../notifications/notify.ts';
import { tellOfReminders } from '../notifications/tell-of-reminders.ts';
import * as texts from '../notifications/texts.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { readMessageShop } from './message-shop.ts';
import { readGateway } from './sms-gateway.ts';

/** Repairs that have been ready for longer get no reminder: the shop has called the customer by then, or given up. */
const LATEST = 30 * DAY;

type Reminder = Row<typeof messages>;

/**
 * Reminds customers who have not collected their devices for a while, once for each time that one became ready. Each repair
 * has its own reminder, and a customer gets one text for all of theirs. As many texts as the shop's quota allows are sent by
 * SMS. The others wait for the staff: returns how many.
 */
export async function writeReminders(
  context: ServerContext,
  tenantId: string,
  origin: string,
): Promise<number> {
  const { now, log } = context;
  const sent: string[] = [];
  const waitingTexts = await inShop(context, tenantId, async (shop) => {
    const { tx } = shop;
    const settings = await readTenantSettings(tx, tenantId);
    if (messageModes.uncollected_reminder.of(settings) !== 'automatic') return 0;
    const added = await addReminders(shop, uncollectedDaysSetting.of(settings) * DAY);
    const messageShop = await readMessageShop(tx, tenantId, origin);
    let { enabled, remaining } = await readGateway(tx, tenantId, now());
    const wasOpen = enabled && remaining > 0;
    const left: Reminder[] = [];
    const waiting = await shop.find(messages, sql`status = 'queued' AND event = 'uncollected_reminder'`);
    for (const reminders of groupBy(waiting, ({ customerId }) => customerId).values()) {
      const isNew = reminders.some(({ id }) => added.has(id));
      const usual = isNew ? defaultChannelSetting.of(settings) : reminders[0]!.channel;
      const written = await writtenNow(shop, messageShop, reminders, usual === 'sms' ? 'sms' : 'whatsapp');
      if (!written) continue;
      const { wording, sms } = written;
      const isSent = isNew && enabled && sms.segments <= remaining;
      for (const [index, reminder] of reminders.entries()) {
        await shop.updateIfChanged(messages, reminder, {
          ...(isSent ? { ...wording, ...sms } : wording),
          // What one text costs is counted once.
          ...(isSent && { segments: index === 0 ? sms.segments : 0 }),
        });
      }
      if (isSent) {
        remaining -= sms.segments;
        sent.push(`SMS to ${wording.toAddress}: ${sms.body}`);
      } else left.push(...reminders.filter(({ id }) => added.has(id)));
    }
    await tellOfReminders(shop, left);
    if (wasOpen && left.length > 0) {
      await notify(shop, await staffConcernedBy(shop, 'sms_quota_reached'), {
        event: 'sms_quota_reached',
        subject: new Date(now()).toISOString().slice(0, 7),
        title: texts.quotaReached,
        body: texts.quotaReachedHint,
      });
    }
    return new Set(left.map(({ customerId }) => customerId)).size;
  });
  for (const line of sent) log(line);
  return waitingTexts;
}

/** Adds a reminder for each repair that has waited for so long. Returns their ids. */
async function addReminders(shop: ShopWriter, patience: number): Promise<ReadonlySet<string>> {
  const latest = shop.now - patience;
  // A member who removes a reminder has decided that none is sent. The server takes back those that were not needed,
  // and notes a time if the customer had heard of the device.
  const isReminded = sql`EXISTS (SELECT 1 FROM ${messages} m WHERE m.case_id = c.id AND m.customer_id = c.customer_id
    AND m.event = 'uncollected_reminder' AND m.created_at >= c.ready_at
    AND NOT (m.status = 'cancelled' AND m.updated_by IS NULL AND m.sent_at IS NULL))`;
  // A call from before it may have been to the other record, which had not forgotten this device.
  const lastMerge = sql`coalesce((SELECT max(merged_at) FROM ${customers} WHERE merged_into_id = c.customer_id), 0)`;
  const forgotten = every(
    sql`c.status = 'ready_for_pickup' AND NOT c.is_demo AND c.ready_at BETWEEN ${latest - LATEST} AND ${latest}`,
    sql`NOT ${isReminded} AND NOT ${hasHeardSince(sql`c.ready_at + ${patience}`, lastMerge)}`,
  );
  const added = new Set<string>();
  for (const { id: caseId, customerId } of await shop.find(
    cases,
    sql`id IN (SELECT c.id FROM ${cases} c WHERE ${forgotten})`,
  )) {
    const customer = await shop.read(customers, customerId);
    const [toAddress] = await findRecipients(shop.tx, customerId, customer?.primaryPhone ?? null);
    if (!toAddress) continue;
    const reminder = {
      caseId,
      customerId,
      toAddress,
      event: 'uncollected_reminder',
      status: 'queued',
    } as const;
    added.add(
      await shop.create(messages, {
        ...reminder,
        channel: 'whatsapp',
        transport: 'whatsapp_link',
        locale: '',
        body: '',
      }),
    );
  }
  return added;
}

/** The one text for all reminders of a customer: as the staff send it, and as an SMS of the server. */
async function writtenNow(
  { tx, now }: ShopWriter,
  messageShop: MessageShop,
  reminders: readonly Reminder[],
  usual: 'sms' | 'whatsapp',
) {
  const [caseId, ...alsoAbout] = reminders.flatMap((reminder) => reminder.caseId ?? []);
  const wanted = { caseId: caseId!, alsoAbout, event: 'uncollected_reminder', now } as const;
  const message = await prepareMessage(tx, messageShop, wanted);
  const to = message?.recipients[0];
  if (!to) return undefined;
  const { id: messageTemplateId, body } = message.texts.sms;
  const gateway = { channel: 'sms', transport: 'gateway_sms', status: 'sent', sentAt: now } as const;
  return {
    wording: { ...(await wordingFor(tx, message, to, usual)), locale: message.language },
    sms: { ...gateway, messageTemplateId, body, segments: smsCount(body) },
  };
}
