/*
 * Recalculates the stored money figures of repairs from their devices, parts, visits and
 * allocations. `follows` names the column that leads from a row in each of these tables to its
 * repair, and `bringUpToDate` then works out the figures of those repairs from the rows as they
 * stand. `writeFigures` spreads the result over the device, visit and repair rows. `handOver` and
 * `allocationStep` also call the rule directly, because they read its results before they go on.
 */
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { currencyOf } from '#core/money/currency.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { billingTermsOf, type CaseContent, caseFigures } from '#features/cases/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type Rule, through } from '../settle.ts';

/** The cost of a repair and its devices, what the customer owes, and the bill of each visit. */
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
    // Each table is read once for all the ids and then grouped, so a large batch needs no more
    // reads than a single repair.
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
      // Amounts count with their sign: a `reversal` from `allocationStep` carries the opposite
      // amount of its loss, so the two cancel out here.
      const paidTotal = sumOf(allocations.get(id) ?? [], ({ amount }) => amount);
      await writeFigures(shop, repair, caseFigures(content, terms), paidTotal);
    }
  },
};

async function writeFigures(
  shop: ShopWriter,
  repair: CaseContent['repair'],
  { devices, visits, total }: ReturnType<typeof caseFigures>,
  paidTotal: number,
): Promise<void> {
  for (const { device, figures } of devices) await shop.updateIfChanged(caseItems, device, figures);
  // A visit may come without a stored row. Its figures then have nowhere to go, and it is passed
  // over.
  for (const { cycle, values } of visits) if (cycle) await shop.updateIfChanged(caseCycles, cycle, values);
  // Above zero the customer still owes money, below zero they paid too much: 5000 billed and 7000
  // paid give -2000.
  await shop.updateIfChanged(cases, repair, { ...total, paidTotal, balance: total.billedTotal - paidTotal });
}
