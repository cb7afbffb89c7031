import { sumOf } from '#core/data/group-by.ts';
import { percentOf } from './percent.ts';

/** A price by the shop's lists, and how much less somebody asks in all. In centimes. */
export interface Reduction {
  readonly listed: number;
  readonly off: number;
}

interface PricedLine {
  readonly qty: number;
  readonly unitPrice: number;
  /** The usual price of one piece. Null for what has none, such as work, or if its author may set prices. */
  readonly listPrice: number | null;
}

/**
 * How much less than the list prices a sale or a quote comes to, by typed prices and all discounts together:
 *
 *     reductionOf([{ qty: 1, unitPrice: 3000, listPrice: 3500 }], [150]) // { listed: 3500, off: 650 }
 */
export function reductionOf(lines: readonly PricedLine[], discounts: readonly number[]): Reduction {
  const asked = sumOf(lines, ({ qty, unitPrice }) => qty * unitPrice);
  const listed = sumOf(lines, ({ qty, unitPrice, listPrice }) => qty * Math.max(unitPrice, listPrice ?? 0));
  const given = discounts.filter((amount) => amount > 0);
  // Each percentage was rounded by itself.
  const rounding = Math.max(0, given.length - 1);
  return { listed, off: Math.max(0, listed - asked + sumOf(given) - rounding) };
}

/**
 * Whether a member may ask so much less, whose role allows `highest` basis points. What a colleague gave `before` may stay, as
 * long as it does not become a larger part of the price.
 */
export function isReductionAllowed({ listed, off }: Reduction, highest: number, before?: Reduction): boolean {
  if (off <= percentOf(listed, highest)) return true;
  // The products are larger than a number can hold exactly. A centime may come from rounding a percentage.
  return !!before?.listed && BigInt(off - 1) * BigInt(before.listed) <= BigInt(before.off) * BigInt(listed);
}
