import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { currencyOf } from '#core/money/currency.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import {
  type BillingTerms,
  billingTermsOf,
  type CaseContent,
  caseFigures,
} from '#features/cases/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type Rule, through } from '../settle.ts';

/** The cost of a repair and its devices, what the customer owes, and each cycle's part of the bill. */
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
    const ofCases = sql`case_id IN ${ids}`;
    const devices = groupBy(await shop.find(caseItems, ofCases), ({ caseId }) => caseId);
    const parts = groupBy(await shop.find(caseParts, ofCases), ({ caseId }) => caseId);
    const cycles = groupBy(await shop.find(caseCycles, ofCases), ({ caseId }) => caseId);
    const allocations = groupBy(await shop.find(paymentAllocations, ofCases), ({ caseId }) => caseId);
    for (const repair of await shop.find(cases, sql`id IN ${ids}`)) {
      const { id } = repair;
      const content = {
        repair,
        devices: devices.get(id) ?? [],
        parts: parts.get(id) ?? [],
        cycles: cycles.get(id) ?? [],
      };
      const terms = billingTermsOf(settings, currencyOf(repair.currency));
      const paidTotal = sumOf(allocations.get(id) ?? [], ({ amount }) => amount);
      const figures = caseFigures(content, terms);
      await writeFigures(shop, repair, figures, paidTotal);
      await writeCycles(shop, content, figures, terms);
    }
  },
};

type Figures = ReturnType<typeof caseFigures>;

async function writeFigures(
  shop: ShopWriter,
  repair: CaseContent['repair'],
  { devices, total }: Figures,
  paidTotal: number,
): Promise<void> {
  for (const { device, figures } of devices) await shop.updateIfChanged(caseItems, device, figures);
  await shop.updateIfChanged(cases, repair, { ...total, paidTotal, balance: total.billedTotal - paidTotal });
}

/** What each cycle added to the bill. The amount of a finished cycle does not change any more. */
async function writeCycles(
  shop: ShopWriter,
  content: CaseContent,
  { devices, total }: Figures,
  terms: BillingTerms,
): Promise<void> {
  const { currentCycle } = content.repair;
  let before = 0;
  for (const cycle of content.cycles.toSorted((a, b) => a.number - b.number)) {
    const { number } = cycle;
    if (number > currentCycle) return;
    let { billedTotal } = cycle;
    if (number === currentCycle) billedTotal = total.billedTotal - before;
    // This cycle ended before the server heard of it, so it has no amount yet.
    else if (
      billedTotal === 0 &&
      devices.some((one) => one.device.cycle === number && one.figures.billableAmount > 0)
    )
      billedTotal = totalUpTo(number, content, terms) - before;
    await shop.updateIfChanged(caseCycles, cycle, { billedTotal });
    before += billedTotal;
  }
}

/** The cost of the repair up to the end of a cycle. */
function totalUpTo(number: number, content: CaseContent, terms: BillingTerms): number {
  const devices = content.devices.filter(({ cycle }) => cycle <= number);
  return caseFigures({ ...content, devices }, terms).total.billedTotal;
}
