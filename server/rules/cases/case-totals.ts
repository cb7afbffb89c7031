import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { currencyOf } from '#core/money/currency.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { billingTermsOf, type CaseContent, caseFigures } from '#features/cases/data/bill/case-figures.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type Rule, through } from '../settle.ts';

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
      await writeFigures(shop, content, caseFigures(content, terms), paidTotal);
    }
  },
};

async function writeFigures(
  shop: ShopWriter,
  { repair, cycles }: CaseContent,
  { devices, total }: ReturnType<typeof caseFigures>,
  paidTotal: number,
): Promise<void> {
  for (const { device, figures } of devices) await shop.updateIfChanged(caseItems, device, figures);
  const { billedTotal } = total;
  await shop.updateIfChanged(cases, repair, { ...total, paidTotal, balance: billedTotal - paidTotal });

  const current = cycles.find(({ number }) => number === repair.currentCycle);
  const earlier = cycles.filter(({ number }) => number < repair.currentCycle);
  const ofCurrent = billedTotal - sumOf(earlier, (cycle) => cycle.billedTotal);
  if (current) await shop.updateIfChanged(caseCycles, current, { billedTotal: ofCurrent });
}
