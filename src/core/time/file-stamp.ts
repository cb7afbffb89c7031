import type { Zone } from './zone.ts';
import { zonedParts } from './zoned-parts.ts';

/** `20260331-0905`: the time in the name of a file, so that the latest stands last in a folder. */
export function fileStamp(instant: number, zone?: Zone): string {
  const { year, month, day, hour, minute } = zonedParts(instant, zone);
  return `${year}${month}${day}-${hour}${minute}`;
}
