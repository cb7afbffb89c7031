import type { Zone } from './zone.ts';
import { zonedParts } from './zoned-parts.ts';

/** A time for file names, `20260331-0905`, so that the latest file is the last in its folder. */
export function fileStamp(instant: number, zone?: Zone): string {
  const { year, month, day, hour, minute } = zonedParts(instant, zone);
  return `${year}${month}${day}-${hour}${minute}`;
}
