import { notDeleted } from '#core/db/conditions.ts';
import { cameIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { type CaseSummary, readCases } from '../case-summary.ts';
import { serialKey } from '../device/serial-key.ts';

/** Earlier repairs of the same customer, and of the same devices, newest first. */
interface RelatedCases {
  readonly sameDevice: readonly CaseSummary[];
  readonly sameCustomer: readonly CaseSummary[];
  /** Without a serial number, nobody can tell whether a device was here before. */
  readonly hasSerial: boolean;
}

const none: RelatedCases = { sameDevice: [], sameCustomer: [], hasSerial: false };
const MOST = 50;

const serial = serialKey(sql`i.serial_imei`);

export const relatedCasesProvider = shopQueryBy('relatedCases', none, readRelatedCases);

export async function readRelatedCases(read: Reader, viewer: Viewer, caseId: string): Promise<RelatedCases> {
  const [repair] = await read.all(
    sql`SELECT c.customer_id FROM ${cases} c WHERE c.id = ${caseId} AND ${visibleTo(viewer)}`,
    pick(cases, 'customerId'),
  );
  if (!repair) return none;
  const serials = await read.all(
    sql`SELECT DISTINCT ${serial} AS serial_imei FROM ${caseItems} i
        WHERE i.case_id = ${caseId} AND ${notDeleted('i')} AND ${serial} <> ''`,
    pick(caseItems, 'serialImei'),
  );
  const others = (condition: Sql) =>
    readCases(
      read,
      sql`SELECT c.id FROM ${cases} c WHERE ${visibleTo(viewer)} AND c.id <> ${caseId} AND ${condition}
          ORDER BY ${cameIn} DESC, c.id DESC LIMIT ${MOST}`,
    );
  const known = serials.map(({ serialImei }) => serialImei);
  return {
    sameDevice:
      known.length === 0
        ? []
        : await others(
            sql`c.id IN (SELECT i.case_id FROM ${caseItems} i WHERE ${notDeleted('i')} AND ${serial} IN ${known})`,
          ),
    sameCustomer: await others(sql`c.customer_id = ${repair.customerId}`),
    hasSerial: known.length > 0,
  };
}
