import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '../change-case.ts';
import { newTrackingToken } from '../intake/tracking-token.ts';

/** Gives a repair another tracking link. The old one shows nothing any more. */
export function renewTrackingLink(tx: SyncTransaction, caseId: string): Promise<void> {
  return changeCase(tx, caseId, () => tx.update(cases, caseId, { trackingToken: newTrackingToken() }));
}
