import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { boolean } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { family, liveBy } from '#core/providers/index.ts';
import { intSetting, tenantSettingsProvider } from '#core/settings/tenant-settings.ts';
import { computeDeviceLivePrice, type DeviceLivePrice } from '../live-price.ts';

/** What the devices of the current cycle cost as they stand, by device. */
export const caseLivePricesProvider = family((caseId: string) =>
  liveBy(
    'caseLivePrices',
    syncSessionProvider,
    new Map<string, DeviceLivePrice>() as ReadonlyMap<string, DeviceLivePrice>,
    (ref) => {
      const thresholdPercent = intSetting(
        ref.watch(tenantSettingsProvider),
        'cases.quote_overrun_threshold_percent',
        10,
      );
      return ref.watch(appDatabaseProvider).watch((read) => readLivePrices(read, caseId, thresholdPercent));
    },
  ),
);

export async function readLivePrices(
  read: Reader,
  caseId: string,
  thresholdPercent: number,
): Promise<ReadonlyMap<string, DeviceLivePrice>> {
  const ofCycle = sql`case_id = ${caseId} AND ${notDeleted()}
                      AND cycle = (SELECT current_cycle FROM ${cases} WHERE id = ${caseId})`;
  const [devices, parts, cycle] = await Promise.all([
    read.all(sql`SELECT * FROM ${caseItems} WHERE ${ofCycle}`, caseItems),
    read.all(sql`SELECT * FROM ${caseParts} WHERE ${ofCycle}`, caseParts),
    read.first(
      sql`SELECT labor_free FROM ${caseCycles} WHERE id = (SELECT current_cycle_id FROM ${cases} WHERE id = ${caseId})`,
      { laborFree: boolean() },
    ),
  ]);
  const options = { thresholdPercent, cycleIsLaborFree: cycle?.laborFree ?? false };
  return new Map(
    devices.map((device) => {
      const own = parts.filter(({ caseItemId }) => caseItemId === device.id);
      return [device.id, computeDeviceLivePrice(device, own, options)];
    }),
  );
}
