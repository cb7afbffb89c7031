import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';

/** What the diagnosis of a device costs once it is given up: the usual fee of its kind, unless one was named. */
export async function diagnosisFeeOf(
  read: Reader,
  { diagnosisFee, deviceCategoryId }: Pick<Row<typeof caseItems>, 'diagnosisFee' | 'deviceCategoryId'>,
): Promise<number> {
  if (diagnosisFee !== 0 || !deviceCategoryId) return diagnosisFee;
  const category = await read.first(
    sql`SELECT default_diagnosis_fee FROM ${deviceCategories} WHERE id = ${deviceCategoryId}`,
    pick(deviceCategories, 'defaultDiagnosisFee'),
  );
  return category?.defaultDiagnosisFee ?? 0;
}
