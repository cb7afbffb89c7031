import type { CasePriority } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '../change-case.ts';
import { refuseIfOver } from './refuse-if-over.ts';

interface CaseEdit {
  readonly promisedAt?: number | null;
  readonly priority?: CasePriority;
  readonly intakeNotes?: string;
}

/** Changes what was agreed when a repair came in, and only what is given. */
export function editCase(
  tx: SyncTransaction,
  caseId: string,
  { intakeNotes, ...edit }: CaseEdit,
): Promise<void> {
  const notes = intakeNotes === undefined ? {} : { intakeNotes: trimToNull(intakeNotes) };
  return changeCase(tx, caseId, () => tx.update(cases, caseId, { ...edit, ...notes }));
}

/** Gives an open repair to somebody, or to nobody. The note is told to the shop, and stands in no column. */
export function assignTechnician(
  tx: SyncTransaction,
  { caseId, technicianId, note }: { caseId: string; technicianId: string | null; note?: string },
): Promise<void> {
  const told = trimToNull(note);
  const options = told === null ? {} : { meta: { note: told } };
  return changeCase(tx, caseId, (repair) => {
    refuseIfOver(repair);
    return tx.update(cases, caseId, { technicianId }, options);
  });
}
