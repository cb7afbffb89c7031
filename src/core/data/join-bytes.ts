/*
 * Copies pieces of bytes one after another into a new array, measured first because it cannot
 * grow.
 */
import { sumOf } from '#core/data/group-by.ts';

export function joinBytes(parts: readonly ArrayLike<number>[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(sumOf(parts, ({ length }) => length));
  let end = 0;
  for (const part of parts) {
    whole.set(part, end);
    end += part.length;
  }
  return whole;
}
