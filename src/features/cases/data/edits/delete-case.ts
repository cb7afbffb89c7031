import { caseStatuses } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { boolean } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { withPayments } from '#features/payments/data/index.ts';
import { changeCase } from '../change-case.ts';
import { CaseEditRefused, deletionBlocks } from './case-edit-refused.ts';
import { withUsedParts } from './used-parts.ts';

interface Deletable {
  readonly status: string;
  readonly currentCycle: number;
  /** Money was taken for this repair, even if it was given back since. */
  readonly isPaid: boolean;
  /** Parts were built in, even if they were taken out again. */
  readonly hasParts: boolean;
}

/**
 * Why a repair cannot be deleted; undefined if it can. It can as long as nobody has begun with it or it was cancelled,
 * if it has neither payments nor parts. A return can only be cancelled: the visit before was delivered, with its invoice and
 * warranty.
 */
export function deletionBlock({
  status,
  currentCycle,
  isPaid,
  hasParts,
}: Deletable): keyof typeof deletionBlocks | undefined {
  if (status !== 'pending' && status !== 'cancelled') return 'status';
  if (currentCycle > 1) return 'visits';
  if (isPaid) return 'payments';
  return hasParts ? 'parts' : undefined;
}

/** Deletes a repair for good. No other repair gets its reference. */
export function deleteCase(tx: SyncTransaction, caseId: string, reason: string): Promise<void> {
  return changeCase(tx, caseId, async ({ status, currentCycle }) => {
    const left = await tx.first(
      sql`SELECT ${withPayments(caseId)} AS is_paid, ${withUsedParts(caseId)} AS has_parts`,
      { isPaid: boolean(), hasParts: boolean() },
    );
    const block = deletionBlock({ status, currentCycle, ...left! });
    if (block) {
      const values = { status: caseStatuses.labels[caseStatuses.read(status)] };
      throw new CaseEditRefused('case_not_deletable', deletionBlocks[block], values);
    }
    const written = trimToNull(reason);
    await tx.delete(cases, caseId, written === null ? {} : { reason: written });
  });
}
