import type { Day } from '#core/time/day.ts';
import { type CaseDetail, devicesOfCurrentCycle } from './case-detail.ts';
import { caseDeviceName } from './case-device.ts';

/** Until when the shop answers for a repair. */
interface CaseWarranty {
  readonly until: Day;
  /** Only where the devices of a repair have different ends. */
  readonly device?: { readonly itemIndex: number; readonly name: string };
}

/** The warranties of the current cycle: one where all its devices have the same. */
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
