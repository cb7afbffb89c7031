import { sumOf } from '#core/data/group-by.ts';
import { isJsonObject, readList } from '#core/data/json.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';

type Repair = Row<typeof cases>;
type Device = Pick<Row<typeof caseItems>, 'cycle' | 'decision'>;

/** Whether a device is charged for. After a cancellation, only those of earlier visits are. */
export function isDue(
  repair: Pick<Repair, 'status' | 'currentCycle'>,
  { cycle }: Pick<Device, 'cycle'>,
): boolean {
  return repair.status !== 'cancelled' || cycle !== repair.currentCycle;
}

/** What a repair costs besides the work on its devices. Nothing is charged if none was repaired. */
export function feesOf(
  repair: Pick<Repair, 'extraFees' | 'storageFee'>,
  devices: readonly { readonly isRepaired: boolean }[],
): number {
  return devices.some(({ isRepaired }) => isRepaired) ? repair.extraFees + repair.storageFee : 0;
}

/** The amounts of a repair's present fees, in order. */
export function feeAmounts({
  extraFeeLines,
  extraFees,
  storageFee,
}: Pick<Repair, 'extraFeeLines' | 'extraFees' | 'storageFee'>): number[] {
  const lines = readList(extraFeeLines, (line) =>
    isJsonObject(line) && typeof line.amount === 'number' ? line.amount : undefined,
  );
  return [storageFee, ...(sumOf(lines) === extraFees ? lines : [extraFees])].filter((amount) => amount !== 0);
}
