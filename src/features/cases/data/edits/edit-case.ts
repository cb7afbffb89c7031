import type { CasePriority } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { writeCase } from '../write-case.ts';

interface CaseEdit {
  readonly promisedAt?: number | null;
  readonly priority?: CasePriority;
  readonly intakeNotes?: string;
}

/** Changes what was agreed when a repair came in, and only what is given. */
export function editCase(
  writer: SyncWriter,
  caseId: string,
  { intakeNotes, ...edit }: CaseEdit,
): Promise<void> {
  const notes = intakeNotes === undefined ? {} : { intakeNotes: trimToNull(intakeNotes) };
  return writeCase(writer, caseId, (tx) => tx.update(cases, caseId, { ...edit, ...notes }));
}

/** Gives a repair to somebody, or to nobody. The note is told to the shop, and stands in no column. */
export function assignTechnician(
  writer: SyncWriter,
  { caseId, technicianId, note }: { caseId: string; technicianId: string | null; note?: string },
): Promise<void> {
  const told = trimToNull(note);
  const options = told === null ? {} : { meta: { note: told } };
  return writeCase(writer, caseId, (tx) => tx.update(cases, caseId, { technicianId }, options));
}
