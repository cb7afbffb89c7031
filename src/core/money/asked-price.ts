import type { Currency } from './currency.ts';

/**
 * What a customer is asked for a piece, and reads on its label. A price that follows from a margin can have centimes, but there are
 * no coins below a dinar: the drawer would never balance. It is rounded up, as not everybody may sell below the usual price.
 */
export function askedPrice(price: number, currency: Currency): number {
  return currency === 'DZD' ? Math.ceil(price / 100) * 100 : price;
}
