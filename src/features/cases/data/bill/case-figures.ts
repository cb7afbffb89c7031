import { isClosedStatus, isGivenUp } from '#core/codes/cases.ts';
import { groupBy, sumIfKnown, sumOf } from '#core/data/group-by.ts';
import type { Row } from '#core/db/table.ts';
import type { caseCycles } from '#core/db/tables/case-cycles.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import type { caseParts } from '#core/db/tables/case-parts.ts';
import type { cases } from '#core/db/tables/cases.ts';
import type { Currency } from '#core/money/currency.ts';
import { type PriceSettings, priceSettingsOf } from '#core/shop/price-settings.ts';
import type { TenantSettings } from '#core/shop/tenant-settings.ts';
import { billVisits, storedAmounts } from './bill-visits.ts';
import { chargedParts, computeDeviceLivePrice, overrunThresholdSetting, partsTotal } from './live-price.ts';

type Device = Row<typeof caseItems>;

/** A repair with its devices, parts and visits. All its amounts follow from these rows. */
export interface CaseContent {
  readonly repair: Row<typeof cases>;
  readonly devices: readonly Device[];
  readonly parts: readonly Row<typeof caseParts>[];
  readonly cycles: readonly Row<typeof caseCycles>[];
}

/** What the shop has set for its bills. A visit that began earlier keeps the terms of its own day. */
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
 * What a repair costs its customer and the shop, device by device, visit by visit and in all. The server writes these figures; a
 * device without a connection works them out in the same way.
 *
 *     const { total } = caseFigures(content, billingTermsOf(settings, currency));
 *     total.billedTotal
 */
export function caseFigures(content: CaseContent, { prices, thresholdPercent }: BillingTerms) {
  const { repair, parts } = content;
  const partsOf = groupBy(parts, ({ caseItemId }) => caseItemId);
  const priced = content.devices.map((device) => {
    const own = partsOf.get(device.id) ?? [];
    const price = computeDeviceLivePrice(device, own, thresholdPercent);
    const isInWork =
      device.cycle === repair.currentCycle && !isClosedStatus(repair.status) && !isGivenUp(device.decision);
    // What was only planned stays on the shelf once its device leaves or is given up.
    const needed = own.filter(({ state }) => state === 'used' || (isInWork && state !== 'returned'));
    const partsCost = sumIfKnown(needed, ({ qty, buyPrice }) => buyPrice && qty * buyPrice);
    const figures = {
      partsTotal: partsTotal(chargedParts(needed)),
      partsCost,
      actualPrice: price.total,
      costTotal: partsCost === null ? null : partsCost + device.externalCost,
    };
    const usedParts = own
      .filter(({ state }) => state === 'used')
      .map(({ caseItemId, name, qty, ...part }) => ({
        caseItemId,
        name,
        qty,
        amount: partsTotal(chargedParts([{ qty, ...part }])),
      }));
    return { device, price, figures, usedParts };
  });
  const visits = billVisits(
    { ...content, devices: priced.map(({ device, price, usedParts }) => ({ ...device, price, usedParts })) },
    prices,
  );
  const amounts = new Map(visits.flatMap((visit) => [...visit.amounts]));
  const devices = priced.map(({ figures, ...one }) => ({
    ...one,
    // A device can be known before the visit that it came in with.
    figures: { ...figures, ...(amounts.get(one.device.id) ?? storedAmounts(one.device)) },
  }));

  const present = visits.at(-1)!;
  const isRepaired = ({ device: { decision, cycle } }: (typeof devices)[number]) =>
    decision === 'accepted' && (repair.status !== 'cancelled' || cycle !== repair.currentCycle);
  const inWork = devices.filter((one) => one.device.cycle === repair.currentCycle && isRepaired(one));
  const unrepaired = devices.filter((one) => !isRepaired(one));
  return {
    devices,
    visits,
    total: {
      // These tell of the present visit: its terms, and the devices that are in the shop now.
      taxEnabled: present.terms.taxEnabled,
      pricesIncludeTax: present.terms.pricesIncludeTax,
      billingMode: repair.billingMode ?? 'agreed',
      roundingAdjustment: present.rounding,
      agreedTotal: sumOf(inWork, ({ device, figures }) => device.agreedPrice ?? figures.actualPrice),
      actualTotal: sumOf(inWork, ({ figures }) => figures.actualPrice),
      overrunFlag: inWork.some(({ figures }) => figures.isOverrun),
      // The bill and the costs are those of all visits.
      billedTotal: sumOf(visits, (visit) => visit.total),
      taxTotal: sumOf(devices, ({ figures }) => figures.taxAmount),
      costTotal: sumIfKnown(devices, ({ figures }) => figures.costTotal),
      diagnosisFeesTotal: sumOf(unrepaired, ({ figures }) => figures.billableAmount),
    },
  };
}
