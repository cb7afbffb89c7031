import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';

export type PricedDevice = Pick<Row<typeof caseItems>, 'decision' | 'agreedPrice' | 'proposedPrice'>;

/**
 * The price of a device: the one that the customer accepted, otherwise the latest offer, even if an earlier one had been
 * accepted.
 */
export function devicePrice({ decision, agreedPrice, proposedPrice }: PricedDevice): number | null {
  return decision === 'accepted' ? (agreedPrice ?? proposedPrice) : (proposedPrice ?? agreedPrice);
}

/**
 * The offer, of those for a device from the newest on, that its price comes from. If two members each named a price before they
 * heard of the other, that is not always the newest. While a device has no price, the newest counts.
 */
export function standingOffer<Offer extends { readonly amount: number }>(
  device: PricedDevice,
  offers: readonly Offer[],
): Offer | undefined {
  const price = devicePrice(device);
  return price === null ? offers[0] : offers.find(({ amount }) => amount === price);
}
