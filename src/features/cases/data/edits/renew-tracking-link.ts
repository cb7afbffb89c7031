import { cases } from '#core/db/tables/cases.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { newTrackingToken } from '../intake/tracking-token.ts';
import { writeCase } from '../write-case.ts';

/** Gives a repair another tracking link. The old one shows nothing any more. */
export function renewTrackingLink(writer: SyncWriter, caseId: string): Promise<void> {
  return writeCase(writer, caseId, (tx) => tx.update(cases, caseId, { trackingToken: newTrackingToken() }));
}
