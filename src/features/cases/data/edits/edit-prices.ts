import { sumOf } from '#core/data/group-by.ts';
import { mergeLists } from '#core/data/merge-changes.ts';
import { changedValues } from '#core/db/changed-values.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type CaseFeeLine, readFeeLines } from '#core/money/case-fees.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase, ofVisit } from '../change-case.ts';
import { awaitsAnswer } from '../workflow/case-transitions.ts';
import { CaseEditRefused } from './case-edit-refused.ts';
import { refuseIfOver } from './refuse-if-over.ts';

export const MOST_FEES = 10;

/**
 * Changes the fees of a repair. `before` are the fees when the form was opened: fees that colleagues have added since
 * are kept.
 */
export function setExtraFees(
  tx: SyncTransaction,
  caseId: string,
  fees: readonly CaseFeeLine[],
  before?: readonly CaseFeeLine[],
): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    refuseIfOver(repair);
    const known = readFeeLines(repair.extraFeeLines);
    const lines = mergeLists(before ?? known, fees, known);
    // Two members who add fees at the same time can exceed the limit together.
    if (lines.length > Math.max(MOST_FEES, known.length)) throw new RangeError(`lines: ${lines.length}`);
    const stored = lines.map(({ id, type, label, amount }) => ({ id, type, label: label.trim(), amount }));
    const costs = {
      extraFeeLines: stored.length > 0 ? JSON.stringify(stored) : null,
      extraFees: sumOf(stored, ({ amount }) => amount),
    };
    await tx.update(cases, caseId, changedValues<typeof cases>(repair, costs), { meta: ofVisit(repair) });
  });
}

/** Changes the rough price that was named at the intake. Null takes it back. */
export function setEstimatedPrice(
  tx: SyncTransaction,
  caseId: string,
  estimatedPrice: number | null,
): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    if (!awaitsAnswer(repair.status)) throw new CaseEditRefused('estimate_locked');
    if (repair.estimatedPrice !== estimatedPrice) await tx.update(cases, caseId, { estimatedPrice });
  });
}
