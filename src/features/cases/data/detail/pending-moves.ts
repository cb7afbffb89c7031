/*
 * Lists the changes of status that still wait in the outbox for the server's answer. Each
 * operation keeps the new status in `changes` and the old one with the note in `meta`, both as
 * JSON texts, so their values are checked before they are used.
 */
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { readObject } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { unansweredStates } from '#core/sync/outbox.ts';

/**
 * A change of status that is not with the server yet. The server writes the history, so this change is missing there.
 */
export interface PendingStatusMove {
  /**
   * Null also where the recorded status is not a known one.
   */
  readonly from: CaseStatus | null;
  readonly to: CaseStatus;
  readonly recordedAt: number;
  readonly note: string | null;
}

/** Oldest first. */
export const casePendingMovesProvider = queryOfCase('casePendingMoves', [], listPendingMoves);

export async function listPendingMoves(
  read: Reader,
  _: OfShop,
  caseId: string,
): Promise<PendingStatusMove[]> {
  const operations = await read.all(
    sql`SELECT * FROM ${outboxOps} WHERE entity = 'cases' AND entity_id = ${caseId} AND op = 'transition'
          AND state IN ${unansweredStates} ORDER BY seq`,
    outboxOps,
  );
  // An unknown target drops the whole move, since there is nothing to show. An unknown origin only
  // becomes null, and a note that is no text does too.
  return operations.flatMap(({ changes, meta, clientTs: recordedAt }) => {
    const { status: to } = readObject(changes);
    const { from, note } = readObject(meta);
    if (!caseStatuses.has(to)) return [];
    const known = caseStatuses.has(from) ? from : null;
    return [{ from: known, to, recordedAt, note: typeof note === 'string' ? note : null }];
  });
}
