import { closedStatuses } from '#core/codes/cases.ts';
import { boolean, nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

const fields = pick(caseParts, 'id', 'caseItemId', 'partId', 'name', 'qty', 'lineTotal', 'state');
const lineShape = { ...fields, device: nullable(string()) };

/** A part of a repair, with the device that it is for. */
export type CasePartLine = Shaped<typeof lineShape>;

/** The parts of a repair. Those of the current cycle come first. */
export const casePartLinesProvider = queryOfCase('casePartLines', [], listCasePartLines);

/** The make of a device, or the code on its label where the make is unknown. */
const deviceName = sql`COALESCE(NULLIF(TRIM(COALESCE(i.brand, '') || ' ' || COALESCE(i.model, '')), ''), i.label_code)`;

export function listCasePartLines(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<CasePartLine[]> {
  return read.all(
    sql`SELECT ${namesOf(fields, 'p')}, ${deviceName} AS device
        FROM ${caseParts} p LEFT JOIN ${caseItems} i ON i.id = p.case_item_id
        WHERE p.case_id = ${caseId} AND ${liveRowsOf(tenantId, 'p')} ORDER BY p.cycle DESC, p.created_at, p.id`,
    lineShape,
  );
}

const choiceShape = { ...pick(caseItems, 'id', 'brand', 'model'), label: string(), isOver: boolean() };

export type CaseDeviceChoice = Shaped<typeof choiceShape>;

/** The devices of the current cycle that are still in the shop; once the repair is over, all of them. */
export const casePartDevicesProvider = queryOfCase('casePartDevices', [], listCasePartDevices);

export function listCasePartDevices(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<CaseDeviceChoice[]> {
  const isOver = sql`c.status IN ${closedStatuses}`;
  const offered = sql`FROM ${caseItems} i JOIN ${cases} c ON c.id = i.case_id
    WHERE c.id = ${caseId} AND (i.returned_at IS NULL OR ${isOver}) AND ${liveRowsOf(tenantId, 'i')}`;
  return read.all(
    sql`SELECT i.id, i.brand, i.model, ${deviceName} AS label, ${isOver} AS is_over ${offered}
          AND i.cycle = (SELECT max(i.cycle) ${offered}) ORDER BY i.item_index`,
    choiceShape,
  );
}
