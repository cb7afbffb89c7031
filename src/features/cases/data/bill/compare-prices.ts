import { isGivenUp } from '#core/codes/cases.ts';
import type { CaseDevice } from '../detail/case-device.ts';
import type { DeviceLivePrice } from './live-price.ts';

type LivePrices = ReadonlyMap<string, DeviceLivePrice>;

/** The devices that will be mended, each with its current price. */
export function pricedDevices(devices: readonly CaseDevice[], prices: LivePrices | undefined) {
  return devices.flatMap((device) => {
    const price = prices?.get(device.id);
    return price && !isGivenUp(device.decision) ? [{ device, price }] : [];
  });
}

export interface ComparedPrices {
  readonly agreed: number;
  readonly actual: number;
  readonly isOverrun: boolean;
}

/** The agreed price of a repair beside its current one. Undefined while no price is agreed. */
export function comparePrices(
  devices: readonly CaseDevice[],
  prices: LivePrices | undefined,
): ComparedPrices | undefined {
  const totals = { agreed: 0, actual: 0, isOverrun: false };
  const agreedOn = pricedDevices(devices, prices).filter(({ price }) => price.agreed !== null);
  for (const { price } of agreedOn) {
    totals.agreed += price.agreed ?? 0;
    totals.actual += price.total;
    totals.isOverrun ||= price.isOverrun;
  }
  // What one device costs more, another may cost less: then the customer has nothing to hear.
  return agreedOn.length > 0
    ? { ...totals, isOverrun: totals.isOverrun && totals.actual > totals.agreed }
    : undefined;
}
