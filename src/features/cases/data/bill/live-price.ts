import { sumOf } from '#core/data/group-by.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { caseParts } from '#core/db/tables/case-parts.ts';
import { discountOf } from '#core/money/discount.ts';
import { mulDiv } from '#core/money/mul-div.ts';
import { setting } from '#core/shop/tenant-settings.ts';

type PricedItem = Pick<
  Row<typeof caseItems>,
  'laborPrice' | 'laborFree' | 'extraFees' | 'discountAmount' | 'agreedPrice' | 'decision'
>;

type PricedPart = Pick<Row<typeof caseParts>, 'qty' | 'sellPrice' | 'warrantyFree' | 'state'>;

/** The current price of a device, with all parts that were added, beside the price that the customer accepted. */
export interface DeviceLivePrice {
  readonly total: number;
  readonly agreed: number | null;
  /** The price has risen so far above the agreed one that the customer should be told. */
  readonly isOverrun: boolean;
  readonly overrunPercent: number | undefined;
}

/** By how many percent a price may exceed the agreed one before the customer should be told. */
export const overrunThresholdSetting = setting('cases.quote_overrun_threshold_percent', 10);

export function computeDeviceLivePrice(
  item: PricedItem,
  parts: readonly PricedPart[],
  thresholdPercent: number,
): DeviceLivePrice {
  const agreed = item.agreedPrice;
  const charged = chargedParts(parts);
  const labor = item.laborFree ? 0 : Math.max(0, item.laborPrice);
  const gross = labor + partsTotal(charged) + Math.max(0, item.extraFees);
  const { discountAmount } = item;
  const isAccepted = item.decision === 'accepted' && agreed !== null;
  return {
    total: gross - discountOf(gross, { discountAmount, discountPercentBp: null }),
    agreed,
    isOverrun:
      isAccepted &&
      (100 + thresholdPercent) * agreed < gross * 100 &&
      // Free labour without any charged part is a gift of the shop, whatever price was agreed.
      !(item.laborFree && charged.length === 0),
    overrunPercent: isAccepted && agreed >= 1 ? mulDiv(gross - agreed, 100, agreed) : undefined,
  };
}

/** The parts that the customer pays for. */
export function chargedParts<P extends PricedPart>(parts: readonly P[]): P[] {
  return parts.filter(({ warrantyFree, state }) => !warrantyFree && state !== 'returned');
}

export function partsTotal(parts: readonly PricedPart[]): number {
  return sumOf(parts, ({ qty, sellPrice }) => qty * sellPrice);
}
