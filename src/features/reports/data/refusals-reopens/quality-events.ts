/*
 * Gathers the events that the refusal and reopening rates are counted from. One SQL statement
 * unites four sources: the first answer to each quote, the decisions on single devices, delivered
 * cycles, and cycles that reopened a case. It then joins each event to its cycle and case to find
 * the technician and the device categories. The branch is filtered in SQL, but technician and
 * category only afterwards, on the values derived there.
 */
import { readTexts } from '#core/data/json.ts';
import { boolean, json, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { countsFor } from '../counts-for.ts';
import {
  cycleBefore,
  endedWithin,
  endOfCycle,
  outcomeOfCycle,
  technicianOfCycle,
  wasMeant,
} from '../current-cycle.ts';
import type { ReportFilters } from '../report/filters.ts';
import type { ReportViewer } from '../report/report.ts';

/** An event that shows how good the shop's offers and repairs are. */
export interface QualityEvent {
  /**
   * In order: the first answer to an offer, the answer for one device, a device that cannot be repaired, a delivery, a
   * reopening.
   */
  readonly kind: 'quote' | 'item' | 'not_repairable' | 'delivered' | 'reopened';
  /**
   * When the answer, the decision, the end of the cycle or the reopening took place. This moment
   * decides whether the event falls in the period.
   */
  readonly at: number;
  /** Whether it was a refusal, or a reopening under warranty. */
  readonly isBad: boolean;
  /** The technician of the repair. For a reopening, the one who had repaired the device before. */
  readonly technicianId: string | null;
  /**
   * For `item` and `not_repairable`, only the category of that device. For the other kinds, the
   * categories of all devices in the event's cycle, without repeats. Empty if none of them has a
   * category.
   */
  readonly categoryIds: readonly string[];
}

/**
 * `categoryIds` arrives as JSON because one row carries a whole list. It is unpacked after the
 * query.
 */
const shape = {
  kind: string(),
  at: timestamp(),
  isBad: boolean(),
  technicianId: nullable(uuid()),
  categoryIds: json(),
};

/**
 * The events come in no set order, since the query does not sort them. Callers group them by `at`,
 * technician or category themselves.
 */
export async function listQualityEvents(
  read: Reader,
  viewer: ReportViewer,
  period: Period,
  { branchId, technicianId, categoryId }: ReportFilters,
): Promise<QualityEvent[]> {
  const days = periodBounds(period);
  // Without an alias, for the two parts that read a single table. The parts that join cases have
  // to name `y`.
  const live = liveRowsOf(viewer.tenantId);
  // The quote part groups by cycle before it checks the period, so an answer given earlier keeps a
  // later one from counting as the first. `is_bad` holds if the earliest refusal is also the
  // earliest answer: refused on day 2 and accepted on day 3 is a refusal, the reverse is not. `IS`
  // yields 0 rather than null if there was no refusal. `item_id` narrows the categories to one
  // device, and where it is null, `coalesce` lets every device of the cycle through.
  const events = await read.all(
    sql`WITH events AS (
          SELECT 'quote' AS kind, case_cycle_id AS cycle_id, min(occurred_at) AS at,
            min(occurred_at) FILTER (WHERE to_status = 'quote_refused') IS min(occurred_at) AS is_bad, NULL AS item_id
          FROM ${caseStatusHistory} WHERE to_status IN ('quote_accepted', 'quote_refused') AND ${live}
          GROUP BY case_cycle_id HAVING ${within(days, sql`min(occurred_at)`)}
          UNION ALL
          SELECT iif(decision = 'not_repairable', decision, 'item'), case_cycle_id, decision_at, decision = 'refused', id
          FROM ${caseItems}
          WHERE decision IN ('accepted', 'refused', 'not_repairable') AND ${within(days, sql`decision_at`)} AND ${live}
          UNION ALL
          SELECT 'delivered', y.id, ${endOfCycle}, 0, NULL
          FROM ${caseCycles} y JOIN ${cases} c ON c.id = y.case_id
          WHERE ${outcomeOfCycle} = 'delivered' AND ${endedWithin(days)} AND ${liveRowsOf(viewer.tenantId, 'y')}
          UNION ALL
          SELECT 'reopened', y.id, y.opened_at, y.is_warranty, NULL
          FROM ${caseCycles} y JOIN ${cases} c ON c.id = y.case_id
          WHERE y.number > 1 AND ${within(days, sql`y.opened_at`)} AND ${wasMeant} AND ${liveRowsOf(viewer.tenantId, 'y')})
        SELECT e.kind, e.at, e.is_bad,
          coalesce(iif(before.id IS NULL, ${technicianOfCycle}, before.technician_id), c.technician_id) AS technician_id,
          (SELECT json_group_array(DISTINCT i.device_category_id) FROM ${caseItems} i
            WHERE i.case_id = c.id AND i.case_cycle_id = y.id AND i.device_category_id IS NOT NULL
              AND i.id = coalesce(e.item_id, i.id) AND ${notDeleted('i')}) AS category_ids
        FROM events e JOIN ${caseCycles} y ON y.id = e.cycle_id JOIN ${cases} c ON c.id = y.case_id
        LEFT JOIN ${caseCycles} before ON e.kind = 'reopened' AND before.case_id = c.id
          AND before.number = ${cycleBefore} AND ${notDeleted('before')}
        WHERE ${every(countsFor(viewer), branchId && sql`c.branch_id = ${branchId}`)}`,
    shape,
  );
  // Undefined means that no filter was chosen. With a technician chosen, events without one drop
  // out. An event with several categories stays if one of them matches.
  return events
    .map(({ kind, categoryIds, ...event }) => ({
      ...event,
      kind: kind as QualityEvent['kind'],
      categoryIds: readTexts(categoryIds),
    }))
    .filter((event) => technicianId === undefined || event.technicianId === technicianId)
    .filter((event) => categoryId === undefined || event.categoryIds.includes(categoryId));
}
