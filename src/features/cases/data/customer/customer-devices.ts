import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { groupBy } from '#core/data/group-by.ts';
import { string, timestamp } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { serialKey } from '../device/serial-key.ts';

const item = pick(caseItems, 'caseId', 'cycle', 'brand', 'model', 'serialImei');
const shape = {
  ...item,
  reference: string(),
  receivedAt: timestamp(),
  serialKey: string(),
};

/** A device as it was on one visit. */
type BroughtDevice = Shaped<typeof shape>;

/** A customer's device with all its visits. It is recognised by its serial number, or else by its make and model. */
export interface CustomerDevice {
  readonly serial: string | undefined;
  readonly brand: string | null;
  readonly model: string | null;
  /** One for each repair of this device, newest first. */
  readonly visits: readonly CustomerDeviceVisit[];
}

interface CustomerDeviceVisit {
  readonly caseId: string;
  readonly reference: string;
  readonly receivedAt: number;
}

export const customerDevicesProvider = shopQueryBy('customerDevices', [], listCustomerDevices);

export async function listCustomerDevices(
  read: Reader,
  viewer: Viewer,
  customerId: string,
): Promise<CustomerDevice[]> {
  const brought = await read.all(
    sql`SELECT ${namesOf(item, 'i')}, ${shownReferenceIn(sql`i.cycle`)} AS reference,
          iif(i.cycle = 1, c.received_at, coalesce(y.opened_at, c.received_at)) AS received_at,
          ${serialKey(sql`i.serial_imei`)} AS serial_key
        FROM ${cases} c JOIN ${caseItems} i ON i.case_id = c.id LEFT JOIN ${caseCycles} y ON y.id = i.case_cycle_id
        WHERE c.customer_id = ${customerId} AND ${visibleTo(viewer)} AND ${notDeleted('i')}
        ORDER BY received_at DESC, i.cycle DESC, i.item_index`,
    shape,
  );
  return groupCustomerDevices(brought);
}

/** Expects the newest visits first. Devices with a serial number come before the others. */
function groupCustomerDevices(brought: readonly BroughtDevice[]): CustomerDevice[] {
  const groups = new Map<string, BroughtDevice[]>();
  for (const item of brought) {
    const key = keyOf(item);
    groups.set(key, [...(groups.get(key) ?? []), item]);
  }
  const devices = Array.from(groups.values(), (items) => {
    const { serialKey, serialImei, brand, model } = items[0]!;
    const serial = serialKey ? serialImei?.trim() : undefined;
    // Of a repair that came back with this device, the last visit stands for all.
    const visits = [...groupBy(items, ({ caseId }) => caseId).values()].map(([last]) => visitOf(last!));
    return { serial, brand, model, visits };
  });
  return [...devices.filter(({ serial }) => serial), ...devices.filter(({ serial }) => !serial)];
}

function keyOf({ serialKey, brand, model }: BroughtDevice): string {
  const plain = (text: string | null) => text?.trim().toLowerCase() ?? '';
  return serialKey ? `serial:${serialKey}` : `model:${plain(brand)}|${plain(model)}`;
}

function visitOf({ caseId, reference, receivedAt }: BroughtDevice): CustomerDeviceVisit {
  return { caseId, reference, receivedAt };
}
