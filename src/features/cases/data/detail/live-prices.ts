import { boolean } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { queryOfCase } from '#core/shop/case-viewer.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { computeDeviceLivePrice, type DeviceLivePrice, overrunThresholdSetting } from '../bill/live-price.ts';

/** What the devices of the current cycle cost as they stand, by device. */
export const caseLivePricesProvider = queryOfCase('caseLivePrices', new Map(), readLivePrices);

export async function readLivePrices(
  read: Reader,
  tenantId: string,
  caseId: string,
): Promise<ReadonlyMap<string, DeviceLivePrice>> {
  const ofCycle = sql`case_id = ${caseId} AND ${notDeleted()}
                      AND cycle = (SELECT current_cycle FROM ${cases} WHERE id = ${caseId})`;
  const [settings, devices, parts, cycle] = await Promise.all([
    readTenantSettings(read, tenantId),
    read.all(sql`SELECT * FROM ${caseItems} WHERE ${ofCycle}`, caseItems),
    read.all(sql`SELECT * FROM ${caseParts} WHERE ${ofCycle}`, caseParts),
    read.first(
      sql`SELECT labor_free FROM ${caseCycles} WHERE id = (SELECT current_cycle_id FROM ${cases} WHERE id = ${caseId})`,
      { laborFree: boolean() },
    ),
  ]);
  const options = {
    thresholdPercent: overrunThresholdSetting.of(settings),
    cycleIsLaborFree: cycle?.laborFree ?? false,
  };
  return new Map(
    devices.map((device) => {
      const own = parts.filter(({ caseItemId }) => caseItemId === device.id);
      return [device.id, computeDeviceLivePrice(device, own, options)];
    }),
  );
}
