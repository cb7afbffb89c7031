import { oneByOne } from '#core/data/one-by-one.ts';

/**
 * Runs everything that fills or empties the cart in the order in which it was requested. An article that is scanned
 * just before the sale is part of it; one that is scanned during the sale goes to the next customer.
 */
export const inTurn = oneByOne();
