import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { closedStatuses } from '#core/codes/cases.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import { ofCurrentCycle } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { family, live, service } from '#core/providers/index.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { hasSerial } from '#features/cases/data/index.ts';

/** What the shop already knows about a device that is offered to it. */
export interface ImeiFindings {
  readonly lastPurchase: { readonly reference: string; readonly purchasedAt: number } | undefined;
  /** The reference of a repair that the device is in now. It may belong to another customer. */
  readonly openRepair: string | undefined;
}

const findingsHereProvider = shopQueryBy('imeiFindingsHere', undefined, findByImei, {
  needsOneOf: ['used_devices.manage'],
});

/** What the other branches know, whose devices and repairs may not be on this device. Undefined while nobody can be asked. */
const findingsOfShopProvider = family((imei: string) =>
  live('imeiFindingsOfShop', async (ref): Promise<ImeiFindings | undefined> => {
    if (!imei.trim() || !ref.watch(isOnlineProvider)) return undefined;
    const question = { path: '/api/v1/used-devices/known', body: { imei }, read: readFindings };
    return ref.read(serverActionProvider).ask(question);
  }),
);

function readFindings(answer: unknown): ImeiFindings {
  const data = required(asObject(answer), 'data', 'object');
  const { reference, purchasedAt } = objectOf(data.lastPurchase);
  const isKnown = typeof reference === 'string' && typeof purchasedAt === 'number';
  return {
    lastPurchase: isKnown ? { reference, purchasedAt } : undefined,
    openRepair: textOf(data.openRepair),
  };
}

/** What is known of a device: at once what this device knows, then what the whole shop does. */
export const imeiFindingsProvider = family((imei: string) =>
  service(
    'imeiFindings',
    (ref): Partial<ImeiFindings> =>
      ref.watch(findingsOfShopProvider(imei)).data ?? ref.watch(findingsHereProvider(imei)).data ?? {},
    { whileWatched: true },
  ),
);

export async function findByImei(
  read: Reader,
  { tenantId }: OfShop,
  imei: string,
): Promise<ImeiFindings | undefined> {
  if (!imei.trim()) return undefined;
  const sameSerial = hasSerial(sql`serial_imei`, imei);
  const [lastPurchase, repair] = await Promise.all([
    // Also finds devices that were deleted: the purchase happened all the same.
    read.first(
      sql`SELECT reference, purchased_at FROM ${usedDevices} WHERE tenant_id = ${tenantId} AND ${sameSerial}
          ORDER BY purchased_at DESC LIMIT 1`,
      pick(usedDevices, 'reference', 'purchasedAt'),
    ),
    read.first(
      sql`SELECT ${shownReferenceIn(sql`c.current_cycle`)} AS reference FROM ${cases} c
          WHERE ${liveRowsOf(tenantId, 'c')} AND c.status NOT IN ${closedStatuses}
            AND EXISTS (SELECT 1 FROM ${caseItems} i WHERE i.case_id = c.id AND ${ofCurrentCycle('i')} AND ${notDeleted('i')}
              AND ${sameSerial})
          LIMIT 1`,
      pick(cases, 'reference'),
    ),
  ]);
  return { lastPurchase, openRepair: repair?.reference };
}
