/*
 * Reads one repair with its devices, parts, visits and the shop's billing terms, in the shape from
 * which `caseFigures` works out the amounts. Screens get it through the provider; code that
 * already has a reader can call the function itself.
 */
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { currencyOf } from '#core/money/currency.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { type BillingTerms, billingTermsOf, type CaseContent } from './case-figures.ts';

/** One repair with all that `caseFigures` needs. */
export interface BilledCase {
  readonly content: CaseContent;
  readonly terms: BillingTerms;
}

/** For screens that show what a repair will cost after a change, such as the fees typed at the hand-over. */
export const billedCaseProvider = queryOfCase('billedCase', undefined, readBilledCase);

export async function readBilledCase(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<BilledCase | undefined> {
  const ofCase = sql`case_id = ${caseId} AND ${notDeleted()}`;
  // Rows are read whatever their visit or state, since the totals run over all visits and
  // `caseFigures` sorts out itself which parts count. The names on the left must keep the order of
  // the reads.
  const [repair, devices, parts, cycles, settings] = await Promise.all([
    readRow(read, cases, tenantId, caseId),
    read.all(sql`SELECT * FROM ${caseItems} WHERE ${ofCase}`, caseItems),
    read.all(sql`SELECT * FROM ${caseParts} WHERE ${ofCase}`, caseParts),
    read.all(sql`SELECT * FROM ${caseCycles} WHERE ${ofCase}`, caseCycles),
    readTenantSettings(read, tenantId),
  ]);
  if (!repair) return undefined;
  // The currency is the repair's own, so the terms can be built only once its row is there.
  const terms = billingTermsOf(settings, currencyOf(repair.currency));
  return { content: { repair, devices, parts, cycles }, terms };
}
