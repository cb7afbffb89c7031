import { isClosedStatus } from '#core/codes/cases.ts';
import { reachedOutcomes } from '#core/codes/contacts.ts';
import { groupBy } from '#core/data/group-by.ts';
import { timestamp, uuid } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { cameIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { lastTalk } from '#features/cases/data/index.ts';
import { findReadyMessage } from '#features/messages/data/index.ts';
import { type Rule, through } from '../settle.ts';

type Repair = Row<typeof cases>;
type Contact = Pick<Row<typeof caseContacts>, 'outcome' | 'occurredAt'>;

/** When a customer was last contacted about a repair, and whether they are waiting for a call. */
export const lastContacts: Rule = {
  follows: [
    through(cases, 'id'),
    through(caseContacts, 'caseId'),
    through(messages, 'caseId'),
    through(quoteVersions, 'caseId'),
  ],
  async bringUpToDate(shop, ids) {
    const contacts = groupBy(await shop.find(caseContacts, sql`case_id IN ${ids}`), ({ caseId }) => caseId);
    const times = new Map((await readTimes(shop.tx, ids)).map((one) => [one.id, one]));
    for (const repair of await shop.find(cases, sql`id IN ${ids}`)) {
      const own = (contacts.get(repair.id) ?? []).sort((a, b) => b.occurredAt - a.occurredAt);
      const [last] = own;
      const { metAt, newsAt } = times.get(repair.id)!;
      const isToCall =
        asksForCall(repair, own, metAt) ||
        (needsNews(repair, own, newsAt) &&
          !(repair.status === 'ready_for_pickup' && (await findReadyMessage(shop.tx, repair.id))));
      await shop.updateIfChanged(cases, repair, {
        lastContactAt: last?.occurredAt ?? null,
        lastContactChannel: last?.channel ?? null,
        lastContactOutcome: last?.outcome ?? null,
        needsContact: isToCall,
      });
    }
  },
};

/** When the customer of each repair last brought devices or answered a price, and since when its status and prices are as they are. */
function readTimes(read: Reader, ids: readonly string[]) {
  // An answer at the counter is no contact of its own.
  const answeredAt = sql`SELECT max(i.decision_at) FROM ${caseItems} i
    WHERE i.case_id = c.id AND i.decision IN ('accepted', 'refused') AND ${notDeleted('i')}`;
  // Prices are found by their devices: they have no index of their own for a repair.
  const pricedAt = sql`SELECT max(v.created_at) FROM ${caseItems} i JOIN ${quoteVersions} v ON v.case_item_id = i.id
    WHERE i.case_id = c.id AND ${notDeleted('v')}`;
  return read.all(
    sql`SELECT c.id, max(${cameIn}, coalesce((${answeredAt}), 0)) AS met_at,
          max(c.status_changed_at, coalesce((${pricedAt}), 0)) AS news_at
        FROM ${cases} c WHERE c.id IN ${ids}`,
    { id: uuid(), metAt: timestamp(), newsAt: timestamp() },
  );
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
