import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { Day } from '#core/time/day.ts';
import { isUnderWarranty } from './warranty.ts';

type Device = Pick<Row<typeof caseItems>, 'id' | 'cycle' | 'itemIndex' | 'reopenedFromItemId'>;

/** A condition on devices `i`: their visit was cancelled, so it is as if it had not been. */
export const wasCancelled: Sql = sql`EXISTS (
  SELECT 1 FROM ${caseCycles} k WHERE k.id = i.case_cycle_id AND k.outcome = 'cancelled')`;

/**
 * The devices of a repair that can come back, each as it was on its last visit. Those of the latest visit come first, then
 * those that stayed with their owner the last time.
 */
export function returnableDevices<D extends Device>(
  devices: readonly (D & { readonly wasCancelled: boolean })[],
): D[] {
  const visited = devices.filter((device) => !device.wasCancelled);
  const former = new Set(visited.map(({ reopenedFromItemId }) => reopenedFromItemId));
  return visited
    .filter(({ id }) => !former.has(id))
    .toSorted((a, b) => b.cycle - a.cycle || a.itemIndex - b.itemIndex);
}

/**
 * The ids of those that most likely come back: of the latest visit, what was left in the shop when the others were handed over,
 * as a colleague had just added it, or else what is under warranty.
 */
export function likelyToReturn(
  returnable: readonly Pick<Row<typeof caseItems>, 'id' | 'cycle' | 'returnedAt' | 'warrantyUntil'>[],
  today: Day,
): string[] {
  const latest = returnable.filter(({ cycle }) => cycle === returnable[0]?.cycle);
  const left = latest.filter(({ returnedAt }) => returnedAt === null);
  const isAnyLeft = left.length > 0 && left.length < latest.length;
  const likely = isAnyLeft
    ? left
    : latest.filter(({ warrantyUntil }) => isUnderWarranty(warrantyUntil, today));
  return likely.map(({ id }) => id);
}

/** Devices of different visits can have the same number. All but the first then get the next free one. */
export function withOwnNumbers<D extends { readonly itemIndex: number }>(devices: readonly D[]): D[] {
  const taken = new Set<number>();
  return devices.map((device) => {
    const itemIndex = taken.has(device.itemIndex)
      ? Math.max(...devices.map((one) => one.itemIndex), ...taken) + 1
      : device.itemIndex;
    taken.add(itemIndex);
    return { ...device, itemIndex };
  });
}
