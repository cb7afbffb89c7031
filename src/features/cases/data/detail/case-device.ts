/*
 * Reads the devices of one repair and hands them out with their stored texts already parsed.
 * `shape` decides which columns are read and is also the source of the `CaseDevice` type, so the
 * query and the type cannot drift apart. `readCaseDevices` returns the rows of all cycles
 * together, and a caller that wants one cycle has to filter by `cycle`.
 */
import { readTexts } from '#core/data/json.ts';
import { boolean } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { type FunctionalChecks, readFunctionalChecks } from '../device/functional-checks.ts';
import { wasCancelled } from '../workflow/returnable-devices.ts';

/**
 * `wasCancelled` is no stored column here: the query computes it as `was_cancelled`, so both names
 * have to change together.
 */
const shape = {
  ...pick(caseItems, 'id', 'itemIndex', 'labelCode', 'cycle', 'deviceCategoryId'),
  ...pick(caseItems, 'reopenedFromItemId'),
  ...pick(caseItems, 'brand', 'model', 'color', 'serialImei', 'accessories', 'condition', 'conditionNote'),
  ...pick(caseItems, 'reportedProblem', 'reportedProblemIds', 'diagnosis', 'proposedRepair'),
  ...pick(caseItems, 'decision', 'notRepairableReason'),
  ...pick(caseItems, 'laborPrice', 'laborFree', 'proposedPrice', 'agreedPrice', 'diagnosisFee'),
  ...pick(caseItems, 'returnedAt', 'warrantyUntil', 'checksIntake', 'checksHandover'),
  wasCancelled: boolean(),
};

/**
 * Columns whose stored form differs from what `CaseDevice` offers. A column added here also needs
 * its own field below and its parser in `readCaseDevices`.
 */
type Read = 'accessories' | 'condition' | 'reportedProblemIds' | 'checksIntake' | 'checksHandover';

/** One device of a repair, in one of its cycles. */
export interface CaseDevice extends Omit<Shaped<typeof shape>, Read> {
  readonly accessories: readonly string[];
  readonly condition: readonly string[];
  readonly reportedProblemIds: readonly string[];
  /** Undefined if no checks were made at the intake. */
  readonly checksIntake: FunctionalChecks | undefined;
  readonly checksHandover: FunctionalChecks | undefined;
}

/** The devices of all cycles, the first cycle first. */
export async function readCaseDevices(read: Reader, caseId: string): Promise<CaseDevice[]> {
  const rows = await read.all(
    sql`SELECT i.*, ${wasCancelled} AS was_cancelled FROM ${caseItems} i
        WHERE case_id = ${caseId} AND ${notDeleted()} ORDER BY cycle, item_index`,
    shape,
  );
  // The row is spread first, so that the parsed values replace the raw ones of the same name.
  return rows.map((row) => ({
    ...row,
    accessories: readTexts(row.accessories),
    condition: readTexts(row.condition),
    reportedProblemIds: readTexts(row.reportedProblemIds),
    checksIntake: readFunctionalChecks(row.checksIntake),
    checksHandover: readFunctionalChecks(row.checksHandover),
  }));
}

/** The make of a device, or the code on its label where the make is unknown. */
export function caseDeviceName({
  brand,
  model,
  labelCode,
}: Pick<CaseDevice, 'brand' | 'model' | 'labelCode'>) {
  // Missing parts are dropped before joining, so a model 'A5' without a brand gives 'A5' with no
  // leading space. With neither, the join gives an empty text, which `||` passes over but `??`
  // would keep.
  return [brand, model].filter(Boolean).join(' ') || labelCode;
}
