/*
 * Finds the other repairs that share a serial number or the customer with a given repair. The
 * given repair is read first, under the viewer's own visibility; then come its serial keys, which
 * feed the condition for a limited portion of summaries.
 */
import { notDeleted } from '#core/db/conditions.ts';
import { cameIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, type Portion, readPortion } from '#core/db/portion.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { type CaseSummary, readCases } from '../case-summary.ts';
import { serialKey } from '../device/serial-key.ts';

interface RelatedCases extends Portion<CaseSummary> {
  /** Without a serial number, nobody can tell whether a device was here before. */
  readonly hasSerial: boolean;
}

interface Related {
  readonly caseId: string;
  readonly of: 'device' | 'customer';
  readonly limit: number;
}

const none: RelatedCases = { ...nothing, hasSerial: false };

/**
 * Both the known and the searched numbers go through this expression, so two spellings of one
 * number meet. It names the alias `i`, which each query that uses it must give to the case items.
 */
const serial = serialKey(sql`i.serial_imei`);

/** Other repairs of the same devices, or of the same customer, newest first. */
export const relatedCasesProvider = shopQueryBy('relatedCases', none, readRelatedCases);

export async function readRelatedCases(
  read: Reader,
  viewer: Viewer,
  { caseId, of, limit }: Related,
): Promise<RelatedCases> {
  const [repair] = await read.all(
    sql`SELECT c.customer_id FROM ${cases} c WHERE c.id = ${caseId} AND ${visibleTo(viewer)}`,
    pick(cases, 'customerId'),
  );
  // A hidden repair gets the same answer as one that does not exist.
  if (!repair) return none;
  // Empty keys are left out, or all devices without a number would count as the same device.
  const serials = await read.all(
    sql`SELECT DISTINCT ${serial} AS serial_imei FROM ${caseItems} i
        WHERE i.case_id = ${caseId} AND ${notDeleted('i')} AND ${serial} <> ''`,
    pick(caseItems, 'serialImei'),
  );
  const known = serials.map(({ serialImei }) => serialImei);
  const isRelated = {
    device: sql`c.id IN (SELECT i.case_id FROM ${caseItems} i WHERE ${notDeleted('i')} AND ${serial} IN ${known})`,
    customer: sql`c.customer_id = ${repair.customerId}`,
  };
  const all = sql`SELECT c.id FROM ${cases} c
    WHERE ${visibleTo(viewer)} AND c.id <> ${caseId} AND ${isRelated[of]}`;
  const newestFirst = sql`${cameIn} DESC, c.id DESC`;
  const others = await readPortion(read, { all, by: newestFirst, limit }, (first) => readCases(read, first));
  // This tells of the given repair's own devices, also when `of` is `customer` or no other repair
  // was found.
  return { ...others, hasSerial: known.length > 0 };
}
