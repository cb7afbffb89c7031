import { isClosedStatus } from '#core/codes/cases.ts';
import type { ContactChannel, ContactOutcome } from '#core/codes/contacts.ts';
import { boolean } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { answeredAt, lastTalk } from '#features/messages/data/index.ts';
import { type CaseSummary, isOfThisVisit } from '../case-summary.ts';

/** A time that somebody called or wrote to the customer, or tried to. */
export interface CaseContactEntry {
  readonly id: string;
  readonly channel: ContactChannel;
  readonly outcome: ContactOutcome;
  readonly occurredAt: number;
  readonly note: string | null;
  /** When the customer asked to be called back. */
  readonly callbackAt: number | null;
  /** The customer has answered a price since. */
  readonly isAnswered: boolean;
  /** The contact was noted on this device and is not with the server yet. */
  readonly isUnsynced: boolean;
}

/** Newest first. */
export const caseContactsProvider = queryOfCase('caseContacts', [], listCaseContacts);

export async function listCaseContacts(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<CaseContactEntry[]> {
  const rows = await read.all(
    sql`SELECT *, occurred_at < coalesce(${answeredAt(sql`${caseId}`)}, 0) AS is_answered
        FROM ${caseContacts} WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)} ORDER BY occurred_at DESC`,
    { ...caseContacts.columns, isAnswered: boolean() },
  );
  return rows.map(({ id, channel, outcome, occurredAt, note, callbackAt, isAnswered, syncVersion }) => ({
    id,
    channel,
    outcome,
    occurredAt,
    note,
    callbackAt,
    isAnswered,
    isUnsynced: syncVersion === 0,
  }));
}

/** When the customer asked to be called back. Undefined once somebody has spoken to them, or the visit is over. */
export function callbackTime(
  repair: Pick<CaseSummary, 'status' | 'currentCycle' | 'receivedAt'>,
  contacts: readonly Pick<CaseContactEntry, 'outcome' | 'occurredAt' | 'callbackAt' | 'isAnswered'>[],
): number | undefined {
  const talk = lastTalk(contacts);
  const isOver =
    isClosedStatus(repair.status) || !talk || talk.isAnswered || !isOfThisVisit(repair, talk.occurredAt);
  return isOver ? undefined : (talk.callbackAt ?? undefined);
}
