import type { CaseStatus } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { boolean } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { wasPaid } from '#features/payments/index.ts';
import type { CaseDetail } from '../detail/case-detail.ts';
import { writeCase } from '../write-case.ts';
import { CaseEditRefused } from './case-edit-refused.ts';
import { hasUsedParts } from './used-parts.ts';

/** Why a repair has to stay; nothing when it can be deleted. */
export function deletionBlock({
  summary,
  isPaid,
  itemIdsWithParts,
}: Pick<CaseDetail, 'summary' | 'isPaid' | 'itemIdsWithParts'>): 'status' | 'payments' | 'parts' | undefined {
  if (!isDeletable(summary.status)) return 'status';
  if (isPaid) return 'payments';
  return itemIdsWithParts.size > 0 ? 'parts' : undefined;
}

/** Only a repair that never was, or came to nothing. */
const isDeletable = (status: CaseStatus | string) => status === 'pending' || status === 'cancelled';

/** Deletes a repair for good. Its reference is not given again. */
export function deleteCase(writer: SyncWriter, caseId: string, reason: string): Promise<void> {
  return writeCase(writer, caseId, async (tx, repair) => {
    const left = await tx.first(sql`SELECT ${wasPaid(caseId)} OR ${hasUsedParts(caseId)} AS something`, {
      something: boolean(),
    });
    if (left?.something || !isDeletable(repair.status)) throw new CaseEditRefused('case_not_deletable');
    const written = trimToNull(reason);
    await tx.delete(cases, caseId, written === null ? {} : { reason: written });
  });
}
