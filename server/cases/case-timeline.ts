/*
 * Puts together the timeline of a repair from the tables in which each kind of event is recorded.
 * `readTimeline` chooses the kinds, joins their queries from `sources` into one list, adds the
 * names of users and devices, and cuts out a page. A union matches columns by position, so each
 * source must give the same six columns in the same order. Callers must check beforehand that the
 * member may see the repair, since only the right to see payments is checked here.
 */
import type { JsonObject } from '#core/data/json.ts';
import { readObject } from '#core/data/json.ts';
import { boolean, integer, json, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { joined, type Sql, sql } from '#core/db/sql.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { devices } from '#core/db/tables/devices.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { users } from '#core/db/tables/users.ts';
import { type TimelineKind, timelineKinds } from '#features/cases/data/index.ts';
import { deletedPaymentsOf } from '#features/payments/data/index.ts';
import { type Member, may } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { operations, prints } from '../store/server-tables.ts';

/** The device that an operation removed from a repair. */
const removedDevice = sql`CASE WHEN operation ->> 'op' = 'delete' AND operation ->> 'entity' = 'case_items' THEN (
  SELECT coalesce(nullif(trim(coalesce(brand, '') || ' ' || coalesce(model, '')), ''), label_code)
  FROM ${caseItems} WHERE id = operation ->> 'entity_id') END`;

/** For each kind of event, a query for rows of `id, at, user_id, device_id, offline, data`. */
const sources: Record<TimelineKind, (caseId: string) => Sql> = {
  // The one source that tells whether a step was taken offline; the others put 0 in that column.
  status: (caseId) =>
    sql`SELECT id, occurred_at, user_id, device_id, offline,
          json_object('from', from_status, 'to', to_status, 'note', note)
        FROM ${caseStatusHistory} WHERE case_id = ${caseId} AND deleted_at IS NULL`,
  contact: (caseId) =>
    sql`SELECT id, occurred_at, user_id, origin_device_id, 0,
          json_object('channel', channel, 'outcome', outcome, 'note', note)
        FROM ${caseContacts} WHERE case_id = ${caseId} AND deleted_at IS NULL`,
  // A payment belongs to the repair directly or through an allocation to it. The first half takes
  // those that still stand, the second the deleted ones, with the time, person and reason of the
  // deletion, so that a payment is told once.
  payment: (caseId) =>
    sql`SELECT id, received_at, received_by, origin_device_id, 0, json_object('number', number, 'note', note)
        FROM ${payments} WHERE deleted_at IS NULL AND (case_id = ${caseId}
          OR id IN (SELECT payment_id FROM ${paymentAllocations} WHERE case_id = ${caseId} AND deleted_at IS NULL))
        UNION ALL
        SELECT id, deleted_at, deleted_by, origin_device_id, 0,
          json_object('number', number, 'deleted_amount', amount, 'note', deleted_reason)
        FROM (${deletedPaymentsOf(caseId)})`,
  print: (caseId) =>
    sql`SELECT id, printed_at, user_id, device_id, 0, json_object('document', document)
        FROM ${prints} WHERE case_id = ${caseId}`,
  note: (caseId) =>
    sql`SELECT id, created_at, created_by, origin_device_id, 0, json_object('body', body)
        FROM ${caseNotes} WHERE case_id = ${caseId} AND deleted_at IS NULL`,
  // The first cycle is left out because the intake already shows as a status event.
  cycle: (caseId) =>
    sql`SELECT id, opened_at, opened_by, origin_device_id, 0, json_object('number', number)
        FROM ${caseCycles} WHERE case_id = ${caseId} AND deleted_at IS NULL AND number > 1`,
  // Prices that were offered for several devices at once are one event.
  quote: (caseId) =>
    sql`SELECT min(id), created_at, created_by, origin_device_id, 0, '{}'
        FROM ${quoteVersions} WHERE case_id = ${caseId} AND deleted_at IS NULL GROUP BY created_at / 1000`,
  // Corrections that were made together are one event. Those that came with the intake or a new status are part of that
  // event instead. The plus before `id` makes SQLite use the index on the JSON value.
  edit: (caseId) =>
    sql`SELECT min(op_id), CAST(unixepoch(min(operation ->> 'client_ts'), 'subsec') * 1000 AS INTEGER),
          operation ->> 'user_id', device_id, 0,
          json_object('technician', max((SELECT name FROM ${users} WHERE id = operation -> 'changes' ->> 'technician_id')),
            'removed_device', max(${removedDevice}),
            'note', coalesce(max(operation -> 'meta' ->> 'note'), max(operation -> 'meta' ->> 'reason')))
        FROM ${operations}
        WHERE status = 'applied' AND operation ->> 'entity' IN ('cases', 'case_items')
          AND (operation ->> 'entity_id' = ${caseId}
            OR operation ->> 'entity_id' IN (SELECT +id FROM ${caseItems} WHERE case_id = ${caseId}))
        GROUP BY coalesce(operation ->> 'group_id', op_id)
        HAVING NOT max(operation ->> 'op' = 'transition'
          OR operation ->> 'op' = 'create' AND operation ->> 'entity' = 'cases')`,
};

interface TimelineQuery {
  readonly caseId: string;
  /** An empty list means all kinds. */
  readonly kinds: readonly string[];
  /**
   * The `next_cursor` of the page before, or undefined for the first page.
   */
  readonly cursor: string | undefined;
  /**
   * Must be at least 1: with 0 the page has no last event to make a cursor from, and paging would
   * stop although events are left.
   */
  readonly limit: number;
}

/** What happened to a repair, newest first, limited to what the member may see. */
export async function readTimeline(
  read: Reader,
  member: Member,
  { caseId, kinds, cursor, limit }: TimelineQuery,
): Promise<JsonObject> {
  // Goes through the known kinds, not the requested ones, so an unknown name is dropped and never
  // reaches `sources`. Payments are left out silently: whoever lacks the right and asks for
  // nothing else gets an empty page, not an error.
  const wanted = timelineKinds.all.filter(
    (kind) =>
      (kinds.length === 0 || kinds.includes(kind)) && (kind !== 'payment' || may(member, 'payments.view')),
  );
  // Puts the kind before the six columns of the source, which makes the seven that `events` names.
  const found = wanted.map((kind) => sql`SELECT ${kind}, * FROM (${sources[kind](caseId)})`);
  // With no query to join, the `WITH` below would have an empty body, which is not valid SQL.
  if (found.length === 0) return { data: [], next_cursor: null };
  // Reads one row more than the page holds, to learn whether another page follows: with a limit of
  // 2, a third row means yes. The left joins keep events whose user or device has no row, with a
  // null name. Sorting by id as well gives events of the same millisecond a fixed order, which the
  // cursor relies on.
  const rows = await read.all(
    sql`WITH events (kind, id, at, user_id, device_id, offline, data) AS (${joined(found, ' UNION ')})
        SELECT e.id, e.kind, e.at, e.offline, e.data, u.name AS user_name, d.name AS device_name
        FROM events e LEFT JOIN ${users} u ON u.id = e.user_id LEFT JOIN ${devices} d ON d.id = e.device_id
        WHERE ${cursor === undefined ? sql`1` : beforeCursor(cursor)}
        ORDER BY e.at DESC, e.id DESC LIMIT ${limit + 1}`,
    {
      id: string(),
      kind: string(),
      at: integer(),
      offline: boolean(),
      data: json(),
      userName: nullable(string()),
      deviceName: nullable(string()),
    },
  );
  const page = rows.slice(0, limit);
  const last = page.at(-1);
  // The cursor holds the time and id of the last event shown, not of the extra row, so that the
  // extra row opens the next page.
  return {
    data: page.map(({ id, kind, at, offline, data, userName, deviceName }) => ({
      id,
      type: kind,
      at: new Date(at).toISOString(),
      offline,
      data: readObject(data),
      user: userName === null ? null : { name: userName },
      device: deviceName === null ? null : { name: deviceName },
    })),
    next_cursor: last && rows.length > limit ? btoa(`${last.at}/${last.id}`) : null,
  };
}

/** The events after the last one of a page. New events do not shift the pages. */
function beforeCursor(cursor: string): Sql {
  // Decoding base64 in a `Buffer` does not throw on bad input, so the pattern decides: text that
  // is not digits, a slash and an id leaves `id` undefined and is refused with 422.
  const [, at, id] = /^(\d+)\/(.+)$/.exec(Buffer.from(cursor, 'base64').toString()) ?? [];
  if (!id) throw new Refusal(422, 'validation_failed', { detail: 'cursor' });
  // Compares the pair in the order of the `ORDER BY`, and the two must change together. After an
  // event at 5000 with id `b`, those at 5000 with id `a` and at 4999 with id `z` follow, but not
  // 5000 with `c`.
  return sql`(e.at, e.id) < (${Number(at)}, ${id})`;
}
