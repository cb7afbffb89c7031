import type { CasePriority } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase, ofVisit } from '../change-case.ts';
import { refuseIfOver } from './refuse-if-over.ts';

interface CaseEdit {
  readonly promisedAt?: number | null;
  readonly priority?: CasePriority;
  readonly intakeNotes?: string;
}

/** Changes what was agreed at the intake, such as the promised date. Fields that are left out stay as they are. */
export function editCase(
  tx: SyncTransaction,
  caseId: string,
  { intakeNotes, ...edit }: CaseEdit,
): Promise<void> {
  const notes = intakeNotes === undefined ? {} : { intakeNotes: trimToNull(intakeNotes) };
  return changeCase(tx, caseId, () => tx.update(cases, caseId, { ...edit, ...notes }));
}

/**
 * Gives an open repair to a technician, or to nobody if `technicianId` is null. The note goes to the server, which
 * passes it on; it is not stored here.
 */
export function assignTechnician(
  tx: SyncTransaction,
  { caseId, technicianId, note }: { caseId: string; technicianId: string | null; note?: string },
): Promise<void> {
  const told = trimToNull(note);
  return changeCase(tx, caseId, (repair) => {
    refuseIfOver(repair);
    const meta = { ...ofVisit(repair), ...(told !== null && { note: told }) };
    return tx.update(cases, caseId, { technicianId }, { meta });
  });
}
