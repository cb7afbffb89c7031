import { reachedOutcomes } from '#core/codes/contacts.ts';
import { groupBy } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { findReadyMessage } from '#features/messages/data/index.ts';
import { type Rule, through } from '../settle.ts';

type Repair = Row<typeof cases>;
type Contact = Pick<Row<typeof caseContacts>, 'outcome' | 'occurredAt'>;

/** When a customer was last contacted about a repair, and whether they are waiting for a call. */
export const lastContacts: Rule = {
  follows: [through(cases, 'id'), through(caseContacts, 'caseId'), through(messages, 'caseId')],
  async bringUpToDate(shop, ids) {
    const contacts = groupBy(await shop.find(caseContacts, sql`case_id IN ${ids}`), ({ caseId }) => caseId);
    for (const repair of await shop.find(cases, sql`id IN ${ids}`)) {
      const own = (contacts.get(repair.id) ?? []).sort((a, b) => b.occurredAt - a.occurredAt);
      const [last] = own;
      const isToCall =
        needsContact(repair, own) &&
        !(repair.status === 'ready_for_pickup' && (await findReadyMessage(shop.tx, repair.id)));
      await shop.updateIfChanged(cases, repair, {
        lastContactAt: last?.occurredAt ?? null,
        lastContactChannel: last?.channel ?? null,
        lastContactOutcome: last?.outcome ?? null,
        needsContact: isToCall,
      });
    }
  },
};

/** A contact that is saved together with a change of status may be slightly older than that change. */
const ALONG = 60_000;

/** Whether the customer still has to be told a price, or that their device is ready. */
function needsContact(
  { status, statusChangedAt }: Pick<Repair, 'status' | 'statusChangedAt'>,
  contacts: readonly Contact[],
): boolean {
  const hasNews = status === 'inspected' || status === 'ready_for_pickup';
  const knows = contacts.some(
    ({ outcome, occurredAt }) => reachedOutcomes.includes(outcome) && occurredAt >= statusChangedAt - ALONG,
  );
  return hasNews && !knows;
}
