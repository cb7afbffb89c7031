import { sumOf } from '#core/data/group-by.ts';
import type { CountLine } from './open-count.ts';

/** How many more pieces were counted than expected. Negative if some are missing. */
export function differenceOf({ countedQty, expectedQty }: CountLine): number {
  return countedQty - expectedQty;
}

/**
 * The parts with a difference, and the value of all differences. The value is undefined if the cost of a part is
 * unknown.
 */
export function countDifferences(lines: readonly CountLine[]) {
  const wrong = lines.filter((line) => differenceOf(line) !== 0);
  const isPriced = wrong.length > 0 && wrong.every(({ unitCost }) => unitCost !== null);
  const value = sumOf(wrong, (line) => differenceOf(line) * (line.unitCost ?? 0));
  return { lines: wrong, value: isPriced ? value : undefined };
}

/** `+3`, `-1` */
export function signed(difference: number): string {
  return difference > 0 ? `+${difference}` : String(difference);
}
