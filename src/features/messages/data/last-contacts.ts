import { isClosedStatus } from '#core/codes/cases.ts';
import { reachedOutcomes } from '#core/codes/contacts.ts';
import { groupBy } from '#core/data/group-by.ts';
import { changedValues } from '#core/db/changed-values.ts';
import { boolean, timestamp } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { cameIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { type PartialRow, pick, type Row } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { byStrayMessage, findReadyMessage } from './was-told.ts';

type Repair = Row<typeof cases>;
type Contact = Pick<Row<typeof caseContacts>, 'outcome' | 'occurredAt'>;

/** When the customer of each repair was last contacted about it, and whether they are waiting for a call, by the repair's id. */
export async function readLastContacts(
  read: Reader,
  ids: readonly string[],
): Promise<ReadonlyMap<string, PartialRow<typeof cases>>> {
  const [contacts, repairs] = await Promise.all([
    read.all(
      sql`SELECT k.*, ${byStrayMessage} AS is_stray FROM ${caseContacts} k
          WHERE k.case_id IN ${ids} AND ${notDeleted('k')} ORDER BY k.occurred_at DESC`,
      { ...caseContacts.columns, isStray: boolean() },
    ),
    readTimes(read, ids),
  ]);
  const contactsOf = groupBy(contacts, ({ caseId }) => caseId);
  const found = new Map<string, PartialRow<typeof cases>>();
  for (const { id, metAt, newsAt, ...repair } of repairs) {
    const own = contactsOf.get(id) ?? [];
    const [last] = own;
    const heard = own.filter(({ isStray }) => !isStray);
    const needsContact =
      asksForCall(repair, heard, metAt) ||
      (needsNews(repair, heard, newsAt) &&
        !(repair.status === 'ready_for_pickup' && (await findReadyMessage(read, id))));
    found.set(id, {
      lastContactAt: last?.occurredAt ?? null,
      lastContactChannel: last?.channel ?? null,
      lastContactOutcome: last?.outcome ?? null,
      needsContact,
    });
  }
  return found;
}

/** Brings the list of customers to call up to date as the server will, so that nobody is called twice without a connection. */
export async function previewLastContact(tx: SyncTransaction, caseId: string): Promise<void> {
  const [repair, found] = await Promise.all([
    readRow(tx, cases, tx.actor.tenantId, caseId),
    readLastContacts(tx, [caseId]),
  ]);
  const values = found.get(caseId);
  if (repair && values)
    await tx.asServerData().update(cases, caseId, changedValues<typeof cases>(repair, values));
}

/** When the customer of each repair last brought devices or answered a price, and since when its status and prices are as they are. */
function readTimes(read: Reader, ids: readonly string[]) {
  // Prices are found by their devices: they have no index of their own for a repair.
  const pricedAt = sql`SELECT max(v.created_at) FROM ${caseItems} i JOIN ${quoteVersions} v ON v.case_item_id = i.id
    WHERE i.case_id = c.id AND ${notDeleted('v')}`;
  return read.all(
    sql`SELECT c.id, c.status, max(${cameIn}, coalesce(${answeredAt(sql`c.id`)}, 0)) AS met_at,
          max(c.status_changed_at, coalesce((${pricedAt}), 0)) AS news_at
        FROM ${cases} c WHERE c.id IN ${ids}`,
    { ...pick(cases, 'id', 'status'), metAt: timestamp(), newsAt: timestamp() },
  );
}

/**
 * When the customer last answered a price: at the counter, that is no contact of its own. Of a device that was priced anew since,
 * only the former price tells it.
 */
export function answeredAt(caseId: Sql): Sql {
  const ofDevice = sql`iif(i.decision IN ('accepted', 'refused'), i.decision_at, 0)`;
  return sql`(SELECT max(max(coalesce(${ofDevice}, 0), coalesce(v.decided_at, 0)))
    FROM ${caseItems} i LEFT JOIN ${quoteVersions} v ON v.case_item_id = i.id
    WHERE i.case_id = ${caseId} AND ${notDeleted('i')})`;
}

/** The last time that somebody spoke to the customer, if only to hear when to call again. The newest contact comes first. */
export function lastTalk<C extends Pick<Contact, 'outcome'>>(contacts: readonly C[]): C | undefined {
  return contacts.find(({ outcome }) => outcome === 'call_back' || reachedOutcomes.includes(outcome));
}

/** Whether the customer asked to be called back, and nobody has spoken to them since. The newest contact comes first. */
function asksForCall(
  { status }: Pick<Repair, 'status'>,
  contacts: readonly Contact[],
  metAt: number,
): boolean {
  const talk = lastTalk(contacts);
  return !isClosedStatus(status) && talk?.outcome === 'call_back' && talk.occurredAt >= metAt;
}

/** A contact that is saved together with a change of status may be slightly older than that change. */
const ALONG = 60_000;

/** Whether the customer still has to be told a price, or that their device is ready. */
function needsNews(
  { status }: Pick<Repair, 'status'>,
  contacts: readonly Contact[],
  newsAt: number,
): boolean {
  const hasNews = status === 'inspected' || status === 'ready_for_pickup';
  const knows = contacts.some(
    ({ outcome, occurredAt }) => reachedOutcomes.includes(outcome) && occurredAt >= newsAt - ALONG,
  );
  return hasNews && !knows;
}
