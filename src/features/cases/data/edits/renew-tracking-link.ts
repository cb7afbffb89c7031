import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '../change-case.ts';
import { newTrackingToken } from '../intake/tracking-token.ts';

/** Gives a repair a new tracking link. The old link stops working. */
export function renewTrackingLink(tx: SyncTransaction, caseId: string): Promise<void> {
  return changeCase(tx, caseId, () => tx.update(cases, caseId, { trackingToken: newTrackingToken() }));
}
