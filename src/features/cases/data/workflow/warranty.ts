import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { addDays, type Day } from '#core/time/day.ts';

type GivenBack = Pick<
  Row<typeof caseItems>,
  'decision' | 'deviceCategoryId' | 'warrantyDays' | 'reopenedFromItemId'
>;

/**
 * The warranty of a device that is handed over: as agreed, or as usual for its kind. A device that came back under
 * warranty keeps the old end if that is later.
 */
export async function warrantyGiven(
  read: Reader,
  device: GivenBack,
  today: Day,
): Promise<{ warrantyDays?: number; warrantyUntil: Day } | undefined> {
  const { reopenedFromItemId: formerId } = device;
  const former = await read.first(
    sql`SELECT warranty_until FROM ${caseItems} WHERE id = ${formerId}`,
    pick(caseItems, 'warrantyUntil'),
  );
  const left = former?.warrantyUntil ?? '';
  const warrantyDays = await daysGiven(read, device);
  const warrantyUntil = addDays(today, warrantyDays);
  if (warrantyDays > 0 && warrantyUntil >= left) return { warrantyDays, warrantyUntil };
  return isUnderWarranty(left, today) ? { warrantyUntil: left } : undefined;
}

async function daysGiven(read: Reader, device: GivenBack): Promise<number> {
  if (device.decision !== 'accepted') return 0;
  const usual = await read.first(
    sql`SELECT default_warranty_days FROM ${deviceCategories} WHERE id = ${device.deviceCategoryId}`,
    pick(deviceCategories, 'defaultWarrantyDays'),
  );
  return device.warrantyDays ?? usual?.defaultWarrantyDays ?? 0;
}

/** The last day is included. */
export function isUnderWarranty(until: Day | null, today: Day): boolean {
  return until !== null && until >= today;
}
