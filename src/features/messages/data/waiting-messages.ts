/*
 * Lists and counts the queued messages that somebody has to send from a phone, as far as the
 * viewer may see them. Both queries use the condition `waitsFor` and treat the reminders to one
 * customer as one message, so a change to either rule has to be made for both. In the list, the
 * rows are grouped and each group becomes one entry: reminders are worded anew if possible, while
 * other messages keep their stored text.
 */
import { shownReferenceIn } from '#core/codes/case-reference.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { groupBy } from '#core/data/group-by.ts';
import { integer, nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { cycleAt } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { service } from '#core/providers/index.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { clockProvider } from '#core/time/clock.ts';
import { todayProvider } from '#core/time/now.ts';
import type { MessageChannel } from './message-settings.ts';
import { messageShopProvider } from './prepare/message-shop.ts';
import type { MessageShop } from './prepare/message-values.ts';
import { type PreparedMessage, prepareMessage } from './prepare/prepare-message.ts';
import { wordingFor } from './prepare/wording.ts';
import type { Transport } from './record-message.ts';
import { isStillNews } from './waiting-reminders.ts';

/** A message that the server has prepared, and that a member has to send from a phone. */
export interface WaitingMessage {
  readonly id: string;
  /** All rows that it stands for: the reminders about a customer's repairs are one message. */
  readonly ids: readonly string[];
  /** Undefined for kinds from later versions. */
  readonly event: MessageEvent | undefined;
  readonly channel: MessageChannel;
  readonly transport: Transport;
  readonly to: string;
  readonly body: string;
  readonly customerName: string;
  readonly createdAt: number;
  readonly caseId: string | null;
  readonly caseReference: string | null;
}

const fields = pick(
  messages,
  'id',
  'customerId',
  'event',
  'channel',
  'transport',
  'toAddress',
  'body',
  'createdAt',
  'caseId',
);

const shape = {
  ...fields,
  customerName: string(),
  caseReference: nullable(string()),
};

type Waiting = Shaped<typeof shape>;

/**
 * What the list needs besides the database to word a reminder. Without the shop, the stored texts
 * are used.
 */
interface Writing {
  readonly shop: MessageShop | undefined;
  readonly now: () => number;
}

const writingProvider = service(
  'waitingMessageWriting',
  (ref): Writing => {
    // The texts say for how many days a device has been ready.
    ref.watch(todayProvider);
    // The clock is passed on as a function, so the time is taken when a reminder is worded, not
    // when this value is built.
    return { shop: ref.watch(messageShopProvider), now: ref.read(clockProvider) };
  },
  { whileWatched: true },
);

/** All of them, the oldest first. */
export const waitingMessagesProvider = shopQuery('waitingMessages', [], listWaitingMessages, {
  follows: writingProvider,
});

export const waitingMessageCountProvider = shopQuery('waitingMessageCount', 0, async (read, viewer) => {
  // Three reminders to one customer and one other message count as 2: the reminders share the
  // customer's id, and the other message has its own.
  const found = await read.first(
    sql`SELECT count(DISTINCT CASE WHEN m.event = 'uncollected_reminder' THEN m.customer_id ELSE m.id END) AS count
        FROM ${messages} m LEFT JOIN ${cases} c ON c.id = m.case_id WHERE ${waitsFor(viewer)}`,
    { count: integer() },
  );
  return found?.count ?? 0;
});

export async function listWaitingMessages(
  read: Reader,
  viewer: Viewer,
  { shop, now }: Writing,
): Promise<WaitingMessage[]> {
  // The left joins keep messages without a customer or a repair. The order matters beyond the list
  // itself, because `asOne` takes the id, the channel and the date from the first row of a group.
  const rows = await read.all(
    sql`SELECT ${namesOf(fields, 'm')}, COALESCE(k.name, '') AS customer_name, ${shownReferenceIn(cycleAt(sql`m.created_at`))} AS case_reference
        FROM ${messages} m LEFT JOIN ${customers} k ON k.id = m.customer_id LEFT JOIN ${cases} c ON c.id = m.case_id
        WHERE ${waitsFor(viewer)}
        ORDER BY m.created_at, m.id`,
    shape,
  );
  const together = groupBy(rows, ({ id, event, customerId }) =>
    event === 'uncollected_reminder' ? customerId : id,
  );
  // `asOne` gives an array with one entry or none, and `flat` lets the empty ones disappear.
  return (await Promise.all([...together.values()].map(asOne))).flat();

  async function asOne(group: readonly Waiting[]): Promise<WaitingMessage[]> {
    const { id, event, caseId, customerName, createdAt, ...stored } = group[0]!;
    const message = event === 'uncollected_reminder' ? await writtenNow(group) : undefined;
    // A reminder that was worded anew goes to the first number found now, and drops out of the
    // list if there is none. If it could not be prepared, it falls back on the stored address and
    // text like any other message.
    const to = message ? message.recipients[0] : stored.toAddress;
    if (to === undefined) return [];
    const channel = stored.channel === 'sms' ? 'sms' : 'whatsapp';
    // Repairs without a reference are skipped. Two references are joined with a comma, and with
    // none the empty string becomes null.
    const references = group.flatMap(({ caseReference }) => caseReference ?? []);
    return [
      {
        id,
        ids: group.map((row) => row.id),
        event: event ?? undefined,
        caseId,
        caseReference: references.join(', ') || null,
        customerName,
        createdAt,
        to,
        ...(message
          ? await wordingFor(read, message, to, channel)
          : { channel, transport: transportOf(stored.transport, channel), body: stored.body }),
      },
    ];
  }

  /** What the customer owes, and their number, may have changed since the server wrote the reminder. */
  function writtenNow(group: readonly Waiting[]): Promise<PreparedMessage | undefined> {
    // The first repair leads the message, and the rest are passed along so that one text names
    // them all.
    const [caseId, ...alsoAbout] = group.flatMap((row) => row.caseId ?? []);
    if (!shop || caseId === undefined) return Promise.resolve(undefined);
    return prepareMessage(read, shop, { caseId, alsoAbout, event: 'uncollected_reminder', now: now() });
  }
}

/** A condition on the messages `m` and their repairs `c`. */
function waitsFor(viewer: Viewer): Sql {
  // The null checks let messages through that have no repair or whose repair is not found. `IS
  // NOT` also holds for a message without an event, where `<>` would give null.
  return sql`${liveRowsOf(viewer.tenantId, 'm')} AND m.status = 'queued' AND m.transport <> 'gateway_sms'
    AND (m.case_id IS NULL OR c.id IS NULL OR ${visibleTo(viewer)})
    AND (m.event IS NOT 'uncollected_reminder' OR c.id IS NULL OR (${isStillNews}))`;
}

/**
 * Keeps the three transports that a phone can handle. Null or any other value falls back on the
 * channel: the phone's SMS app for SMS, otherwise a WhatsApp link.
 */
function transportOf(stored: string | null, channel: MessageChannel): Transport {
  if (stored === 'copy' || stored === 'whatsapp_link' || stored === 'device_sms_intent') return stored;
  return channel === 'sms' ? 'device_sms_intent' : 'whatsapp_link';
}
