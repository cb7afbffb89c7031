import { groupBy, sumIfKnown, sumOf } from '#core/data/group-by.ts';
import type { Row } from '#core/db/table.ts';
import type { caseCycles } from '#core/db/tables/case-cycles.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { caseParts } from '#core/db/tables/case-parts.ts';
import type { cases } from '#core/db/tables/cases.ts';
import { isDue } from '#core/money/case-fees.ts';
import type { Currency } from '#core/money/currency.ts';
import { type PriceSettings, priceSettingsOf } from '#core/shop/price-settings.ts';
import type { TenantSettings } from '#core/shop/tenant-settings.ts';
import { billableAmount, billOf } from './case-bill.ts';
import { chargedParts, computeDeviceLivePrice, overrunThresholdSetting, partsTotal } from './live-price.ts';

type Device = Row<typeof caseItems>;

/** A repair with its devices, parts and cycles. All its amounts follow from these rows. */
export interface CaseContent {
  readonly repair: Row<typeof cases>;
  readonly devices: readonly Device[];
  readonly parts: readonly Row<typeof caseParts>[];
  readonly cycles: readonly Row<typeof caseCycles>[];
}

/** What the shop has set for its bills. */
export interface BillingTerms {
  readonly prices: PriceSettings;
  readonly thresholdPercent: number;
}

export function billingTermsOf(settings: TenantSettings, currency: Currency): BillingTerms {
  return {
    prices: priceSettingsOf(settings, currency),
    thresholdPercent: overrunThresholdSetting.of(settings),
  };
}

/**
 * What a repair costs its customer and the shop, device by device and in all. The server writes these figures; a device
 * without a connection works them out in the same way.
 *
 *     const { total } = caseFigures(content, billingTermsOf(settings, currency));
 *     total.billedTotal
 */
export function caseFigures(
  { repair, devices, parts, cycles }: CaseContent,
  { prices, thresholdPercent }: BillingTerms,
) {
  // A repair keeps the tax and billing rules of the day it came in, even if the shop changes them later.
  const taxEnabled = repair.taxEnabled ?? prices.taxEnabled;
  const pricesIncludeTax = repair.pricesIncludeTax ?? prices.pricesIncludeTax;
  const billingMode = repair.billingMode ?? 'agreed';
  const isCurrent = ({ cycle }: Device) => cycle === repair.currentCycle;
  const partsOf = groupBy(parts, ({ caseItemId }) => caseItemId);

  const priced = devices.map((device) => {
    const own = partsOf.get(device.id) ?? [];
    const cycleIsLaborFree = cycles.some(({ number, laborFree }) => number === device.cycle && laborFree);
    const price = computeDeviceLivePrice(device, own, { cycleIsLaborFree, thresholdPercent });
    const counts = isDue(repair, device);
    const kept = own.filter(({ state }) => state !== 'returned');
    const partsCost = sumIfKnown(kept, ({ qty, buyPrice }) => buyPrice && qty * buyPrice);
    return {
      device,
      price,
      isRepaired: counts && device.decision === 'accepted',
      partsTotal: partsTotal(chargedParts(own)),
      partsCost,
      actualPrice: price.total,
      costTotal: partsCost === null ? null : partsCost + device.externalCost,
      isOverrun: price.isOverrun,
      billableAmount: counts ? billableAmount(device, price.total, billingMode) : 0,
      taxRateBp: device.taxRateBp ?? (taxEnabled ? prices.defaultTaxRate : 0),
    };
  });
  const billed = priced.map((one) => ({
    ...one,
    amount: one.billableAmount,
    // Zero means that the server has not worked the tax out yet.
    invoicedTax: (one.device.cycle < repair.currentCycle && one.device.taxAmount) || undefined,
  }));
  const billWith = (extraFees: number) =>
    billOf({ ...repair, extraFees }, billed, {
      taxEnabled,
      pricesIncludeTax,
      roundTotalTo: prices.roundTotalTo,
    });
  const whole = billWith(repair.extraFees);
  const notDue = repair.status === 'cancelled' ? whole.billedTotal - costBefore(repair, cycles, priced) : 0;
  const { taxes, ...bill } = notDue > 0 ? billWith(Math.max(0, repair.extraFees - notDue)) : whole;

  const inWork = priced.filter(({ device, isRepaired }) => isRepaired && isCurrent(device));
  const unrepaired = priced.filter(({ isRepaired }) => !isRepaired);
  return {
    devices: priced.map(({ device, price, isRepaired: _, ...figures }, index) => ({
      device,
      price,
      figures: { ...figures, taxAmount: taxes[index]! },
    })),
    total: {
      taxEnabled,
      pricesIncludeTax,
      billingMode,
      ...bill,
      // These three count the devices that are in the shop now. The bill and the costs count all cycles.
      agreedTotal: sumOf(inWork, ({ device, actualPrice }) => device.agreedPrice ?? actualPrice),
      actualTotal: sumOf(inWork, ({ actualPrice }) => actualPrice),
      overrunFlag: inWork.some(({ isOverrun }) => isOverrun),
      costTotal: sumIfKnown(priced, ({ costTotal }) => costTotal),
      diagnosisFeesTotal: sumOf(unrepaired, (device) => device.billableAmount),
    },
  };
}

/**
 * What a repair had cost before its current cycle. Fees are stored without their cycle, and those of a cancelled cycle
 * are not due: whatever exceeds this sum belongs to it. Infinite while the server has not sent the earlier sums.
 */
function costBefore(
  { currentCycle }: CaseContent['repair'],
  cycles: CaseContent['cycles'],
  devices: readonly { readonly device: Device; readonly billableAmount: number }[],
): number {
  const earlier = cycles.filter(({ number }) => number < currentCycle);
  const isKnown = earlier.every(
    ({ number, closedAt, billedTotal }) =>
      closedAt !== null &&
      (billedTotal !== 0 ||
        !devices.some(({ device, billableAmount }) => device.cycle === number && billableAmount > 0)),
  );
  return isKnown ? sumOf(earlier, ({ billedTotal }) => billedTotal) : Number.POSITIVE_INFINITY;
}
