import { shownReferenceIn } from '#core/codes/case-reference.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { cycleAt } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import type { MessageChannel } from './message-settings.ts';
import type { Transport } from './record-message.ts';

/** A message that the server has prepared, and that a member has to send from a phone. */
export interface WaitingMessage {
  readonly id: string;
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
  'event',
  'channel',
  'transport',
  'toAddress',
  'body',
  'createdAt',
  'caseId',
);

const allOfThem = shopQueryBy('waitingMessages', [], listWaitingMessages);

/** All of them, the oldest first. */
export const waitingMessagesProvider = allOfThem(undefined);

export const waitingMessageCountProvider = shopQueryBy('waitingMessageCount', 0, (read, viewer) =>
  countRows(read, sql`${messages} m LEFT JOIN ${cases} c ON c.id = m.case_id WHERE ${waitsFor(viewer)}`),
)(undefined);

export async function listWaitingMessages(read: Reader, viewer: Viewer): Promise<WaitingMessage[]> {
  const rows = await read.all(
    sql`SELECT ${namesOf(fields, 'm')}, COALESCE(k.name, '') AS customer_name, ${shownReferenceIn(cycleAt(sql`m.created_at`))} AS case_reference
        FROM ${messages} m LEFT JOIN ${customers} k ON k.id = m.customer_id LEFT JOIN ${cases} c ON c.id = m.case_id
        WHERE ${waitsFor(viewer)}
        ORDER BY m.created_at, m.id`,
    { ...fields, customerName: string(), caseReference: nullable(string()) },
  );
  return rows.map(({ event, channel, transport, toAddress: to, ...row }) => ({
    ...row,
    to,
    event: event ?? undefined,
    channel: channel === 'sms' ? 'sms' : 'whatsapp',
    transport: transportOf(transport, channel),
  }));
}

/** A condition on the messages `m` and their repairs `c`. */
function waitsFor(viewer: Viewer): Sql {
  return sql`${liveRowsOf(viewer.tenantId, 'm')} AND m.status = 'queued' AND m.transport <> 'gateway_sms'
    AND (m.case_id IS NULL OR c.id IS NULL OR ${visibleTo(viewer)})`;
}

function transportOf(stored: string | null, channel: string | null): Transport {
  if (stored === 'copy' || stored === 'whatsapp_link' || stored === 'device_sms_intent') return stored;
  return channel === 'sms' ? 'device_sms_intent' : 'whatsapp_link';
}
