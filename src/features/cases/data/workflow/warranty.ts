import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { addDays, type Day } from '#core/time/day.ts';

/** How long the shop answers for a device that it gives back: as long as was agreed, or as usual for its kind. */
export async function warrantyGiven(
  read: Reader,
  device: Pick<Row<typeof caseItems>, 'decision' | 'deviceCategoryId' | 'warrantyDays'>,
  today: Day,
): Promise<{ warrantyDays: number; warrantyUntil: Day } | undefined> {
  if (device.decision !== 'accepted') return undefined;
  const usual = await read.first(
    sql`SELECT default_warranty_days FROM ${deviceCategories} WHERE id = ${device.deviceCategoryId}`,
    pick(deviceCategories, 'defaultWarrantyDays'),
  );
  const warrantyDays = device.warrantyDays ?? usual?.defaultWarrantyDays ?? 0;
  return warrantyDays < 1 ? undefined : { warrantyDays, warrantyUntil: addDays(today, warrantyDays) };
}

/** The last day counts. */
export function isUnderWarranty(until: Day | null, today: Day): boolean {
  return until !== null && until >= today;
}
