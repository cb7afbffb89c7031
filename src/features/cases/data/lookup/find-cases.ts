import { closedStatuses } from '#core/codes/cases.ts';
import { cameIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, type Portion, readPortion } from '#core/db/portion.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { caseSearch, meantCase } from '../case-search.ts';
import { type CaseSummary, firstReference, readCases } from '../case-summary.ts';
import type { ScannedCode } from './scanned-code.ts';

/** The repair that a scanned code names, if this member may see it. The receipt of a payment bears only the payment's number. */
export async function findCaseByCode(
  read: Reader,
  viewer: Viewer,
  code: Exclude<ScannedCode, { kind: 'text' }>,
): Promise<CaseSummary | undefined> {
  if (code.kind === 'trackingLink') return findCase(read, viewer, sql`c.tracking_token = ${code.token}`);
  const { reference } = code;
  const first = firstReference(reference);
  return (
    (await findCase(read, viewer, sql`c.reference = ${reference}`)) ??
    (await findCase(read, viewer, sql`c.reference = ${first}`)) ??
    (await findCase(read, viewer, sql`c.legacy_reference = ${reference} OR c.invoice_number = ${first}`)) ??
    (await findCase(read, viewer, sql`c.id IN (SELECT case_id FROM ${payments} WHERE number = ${reference})`))
  );
}

async function findCase(read: Reader, viewer: Viewer, condition: Sql): Promise<CaseSummary | undefined> {
  const found = sql`SELECT c.id FROM ${cases} c WHERE ${every(condition, visibleTo(viewer))} LIMIT 1`;
  return (await readCases(read, found))[0];
}

/** The repairs that match a typed text: the one with this number, then open ones. None for an empty text. */
export async function searchCases(
  read: Reader,
  viewer: Viewer,
  { search, limit }: { search: string; limit: number },
): Promise<Portion<CaseSummary>> {
  const matching = caseSearch(search);
  if (!matching) return nothing;
  const all = sql`SELECT c.id FROM ${cases} c WHERE ${every(visibleTo(viewer), matching)}`;
  const by = sql`${meantCase(search) ?? 0} DESC, c.status IN ${closedStatuses}, ${cameIn} DESC, c.id`;
  return readPortion(read, { all, by, limit }, (first) => readCases(read, first));
}

/** The same, live. Each text has its own query, so a slow answer never replaces that of a newer text. */
export const caseMatchesProvider = shopQueryBy('caseMatches', nothing, searchCases);
