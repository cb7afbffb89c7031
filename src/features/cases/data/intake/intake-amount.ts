import { parseAmount } from '#core/money/parse-amount.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';

/** Reads an amount such as `2500` or `2 500,50` in centimes. */
export function parseIntakeAmount(typed: string): TypedNumber {
  return parseAmount(typed, { plain: true, centimes: true, language: 'fr', currency: 'DZD' });
}
