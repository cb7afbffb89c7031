import { oneByOne } from '#core/data/one-by-one.ts';

/**
 * What fills or empties the cart happens in the order in which it was asked for: whoever scans and cashes in at once sells
 * what they scanned, and what is scanned meanwhile is the next customer's.
 */
export const inTurn = oneByOne();
