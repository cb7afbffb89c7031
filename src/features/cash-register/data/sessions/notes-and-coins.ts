import { readObject } from '#core/data/json.ts';
import type { Currency } from '#core/money/currency.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';

/** How many notes and coins were counted, by their value in centimes. */
export type CashCount = Readonly<Record<number, TypedNumber>>;

/** The notes and coins to count in each currency, by their value in centimes. */
export const notesAndCoins: Readonly<Record<Currency, readonly number[]>> = {
  DZD: [200_000, 100_000, 50_000, 20_000, 10_000, 5000, 2000, 1000],
  EUR: [10_000, 5000, 2000, 1000, 500, 200, 100, 50, 20, 10],
  USD: [10_000, 5000, 2000, 1000, 500, 100, 25, 10, 5, 1],
};

/** The total of the counted money. `invalid` if one of the numbers cannot be read. */
export function worthOf(count: CashCount): TypedNumber {
  let worth = 0;
  for (const [value, pieces = 0] of Object.entries(count)) {
    if (pieces === 'invalid' || pieces < 0) return 'invalid';
    worth += Number(value) * pieces;
  }
  return worth;
}

/** The JSON that is stored with the session. Null if only the sum was entered. */
export function storedCount(count: CashCount): string | null {
  const counted = Object.entries(count).filter(([, pieces]) => Number(pieces ?? 0) > 0);
  return counted.length > 0 ? JSON.stringify(Object.fromEntries(counted)) : null;
}

/** Reads the stored count, highest value first. Unreadable entries are left out. */
export function readCount(stored: string | null): { value: number; pieces: number }[] {
  const counted = Object.entries(readObject(stored)).flatMap(([value, pieces]) =>
    /^\d+$/.test(value) && typeof pieces === 'number'
      ? { value: Number(value), pieces: Math.trunc(pieces) }
      : [],
  );
  return counted.sort((a, b) => b.value - a.value);
}
