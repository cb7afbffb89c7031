import type { Day } from '#core/time/day.ts';
import { type CaseDetail, devicesOfCurrentCycle } from './case-detail.ts';
import { caseDeviceName } from './case-device.ts';

/** The last day of a warranty. */
interface CaseWarranty {
  readonly until: Day;
  /** Named only if the devices of the repair have different warranties. */
  readonly device?: { readonly itemIndex: number; readonly name: string };
}

/** The warranties of the current cycle: a single one if it is the same for all devices. */
export function caseWarranties(
  detail: Pick<CaseDetail, 'summary' | 'devices' | 'warrantyUntil'>,
): CaseWarranty[] {
  const ends = devicesOfCurrentCycle(detail).flatMap((device) => {
    const { warrantyUntil: until, itemIndex } = device;
    return until ? [{ until, device: { itemIndex, name: caseDeviceName(device) } }] : [];
  });
  if (new Set(ends.map(({ until }) => until)).size > 1) return ends;
  const until = ends[0]?.until ?? detail.warrantyUntil;
  return until ? [{ until }] : [];
}
