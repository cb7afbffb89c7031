import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { currencyOf } from '#core/money/currency.ts';
import { type PriceSettings, priceSettingsOf } from '#core/shop/price-settings.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import {
  chargedParts,
  computeDeviceLivePrice,
  overrunThresholdSetting,
  partsTotal,
} from '#features/cases/data/detail/live-price.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { groupBy, sumOf } from '../group-by.ts';
import { type Rule, through } from '../settle.ts';
import { billableAmount, billOf } from './case-bill.ts';

type Repair = Row<typeof cases>;
type Device = Row<typeof caseItems>;
type Part = Row<typeof caseParts>;
type Cycle = Row<typeof caseCycles>;

/** What the devices of a repair cost, what its customer owes, and what of it belongs to which cycle. */
export const caseTotals: Rule = {
  follows: [
    through(cases, 'id'),
    through(caseItems, 'caseId'),
    through(caseParts, 'caseId'),
    through(caseCycles, 'caseId'),
    through(paymentAllocations, 'caseId'),
  ],
  async bringUpToDate(shop, ids) {
    const settings = await readTenantSettings(shop.tx, shop.tenantId);
    const thresholdPercent = overrunThresholdSetting.of(settings);
    const ofCases = sql`case_id IN ${ids}`;
    const devices = groupBy(await shop.find(caseItems, ofCases), ({ caseId }) => caseId);
    const parts = groupBy(await shop.find(caseParts, ofCases), ({ caseItemId }) => caseItemId);
    const cycles = groupBy(await shop.find(caseCycles, ofCases), ({ caseId }) => caseId);
    const allocations = groupBy(await shop.find(paymentAllocations, ofCases), ({ caseId }) => caseId);
    for (const repair of await shop.find(cases, sql`id IN ${ids}`)) {
      const prices = priceSettingsOf(settings, currencyOf(repair.currency));
      await writeTotals(shop, repair, {
        prices,
        thresholdPercent,
        parts,
        devices: devices.get(repair.id) ?? [],
        cycles: cycles.get(repair.id) ?? [],
        paidTotal: sumOf(allocations.get(repair.id) ?? [], ({ amount }) => amount),
      });
    }
  },
};

interface Known {
  readonly prices: PriceSettings;
  readonly thresholdPercent: number;
  readonly devices: readonly Device[];
  readonly parts: ReadonlyMap<string, readonly Part[]>;
  readonly cycles: readonly Cycle[];
  readonly paidTotal: number;
}

async function writeTotals(shop: ShopWriter, repair: Repair, known: Known): Promise<void> {
  const { prices, cycles, paidTotal } = known;
  // A repair keeps the terms of the day it came in, whatever the shop sets later.
  const taxEnabled = repair.taxEnabled ?? prices.taxEnabled;
  const pricesIncludeTax = repair.pricesIncludeTax ?? prices.pricesIncludeTax;
  const billingMode = repair.billingMode ?? 'agreed';
  const isCurrent = ({ cycle }: Device) => cycle === repair.currentCycle;

  const priced = known.devices.map((device) => {
    const figures = deviceFigures(device, known);
    const isDue = repair.status !== 'cancelled' || !isCurrent(device);
    const billable = isDue ? billableAmount(device, figures.actualPrice, billingMode) : 0;
    const taxRateBp = device.taxRateBp ?? (taxEnabled ? prices.defaultTaxRate : 0);
    const isRepaired = isDue && device.decision === 'accepted';
    return { device, figures: { ...figures, billableAmount: billable }, taxRateBp, isRepaired };
  });
  const { taxes, ...bill } = billOf(
    repair,
    priced.map(({ figures, ...rest }) => ({ ...rest, amount: figures.billableAmount })),
    { taxEnabled, pricesIncludeTax, roundTotalTo: prices.roundTotalTo },
  );
  for (const [index, { device, figures, taxRateBp }] of priced.entries()) {
    await shop.updateIfChanged(caseItems, device, { ...figures, taxRateBp, taxAmount: taxes[index]! });
  }

  const inWork = priced.filter(({ device, isRepaired }) => isRepaired && isCurrent(device));
  await shop.updateIfChanged(cases, repair, {
    ...{ taxEnabled, pricesIncludeTax, billingMode },
    ...bill,
    // What the shop has in work; what it earned and spent before counts in the bill and the costs.
    agreedTotal: sumOf(inWork, ({ device, figures }) => device.agreedPrice ?? figures.actualPrice),
    actualTotal: sumOf(inWork, ({ figures }) => figures.actualPrice),
    overrunFlag: inWork.some(({ figures }) => figures.isOverrun),
    costTotal: sumOf(priced, ({ figures }) => figures.costTotal),
    diagnosisFeesTotal: sumOf(
      priced.filter(({ isRepaired }) => !isRepaired),
      ({ figures }) => figures.billableAmount,
    ),
    paidTotal,
    balance: bill.billedTotal - paidTotal,
  });

  const current = cycles.find(({ number }) => number === repair.currentCycle);
  const earlier = cycles.filter(({ number }) => number < repair.currentCycle);
  const billedTotal = bill.billedTotal - sumOf(earlier, (cycle) => cycle.billedTotal);
  if (current) await shop.updateIfChanged(caseCycles, current, { billedTotal });
}

function deviceFigures(device: Device, { parts, cycles, thresholdPercent }: Known) {
  const own = parts.get(device.id) ?? [];
  const cycleIsLaborFree = cycles.some(({ number, laborFree }) => number === device.cycle && laborFree);
  const price = computeDeviceLivePrice(device, own, { cycleIsLaborFree, thresholdPercent });
  const kept = own.filter(({ state }) => state !== 'returned');
  const partsCost = sumOf(kept, ({ qty, buyPrice }) => qty * buyPrice);
  return {
    partsTotal: partsTotal(chargedParts(own)),
    partsCost,
    actualPrice: price.total,
    costTotal: partsCost + device.externalCost,
    isOverrun: price.isOverrun,
  };
}
