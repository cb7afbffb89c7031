import { mulDiv } from './mul-div.ts';
import { percentOf } from './percent.ts';

/** The tax on an amount, or the part of it that is tax if prices include it. The rate is in basis points: 1900 is 19 %. */
export function taxOf(amount: number, rateBp: number, isIncluded: boolean): number {
  return isIncluded ? amount - mulDiv(amount, 10_000, 10_000 + rateBp) : percentOf(amount, rateBp);
}
