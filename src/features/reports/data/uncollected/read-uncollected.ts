/*
 * Lists finished repairs that still wait for their customer, with the balance, the storage fee and
 * the attempts to reach the customer during the current cycle. The shop's settings are read first,
 * because the default waiting time comes from them and they later price the storage. One query
 * then finds the repairs, and a last step adds the waiting days and withholds amounts that the
 * member may not see. Of the period, only the time zone is used.
 */
import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { integer, nullable, string, timestamp } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { inCurrentCycle, ofCurrentCycle } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { numberToCall } from '#core/shop/number-to-call.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { calendarDaysSince } from '#core/time/calendar-days.ts';
import { addDays, dayOf, startOfDay } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { uncollectedDaysSetting } from '#features/cases/data/index.ts';
import { countsFor } from '../counts-for.ts';
import type { ReportFilters } from '../report/filters.ts';
import type { ReportViewer } from '../report/report.ts';
import { withCategory } from '../with-category.ts';
import { storageFee } from './storage-fee.ts';

/** A finished repair that the customer has not collected. */
export interface UncollectedRepair {
  readonly id: string;
  readonly reference: string;
  readonly customer: string | null;
  readonly phone: string | null;
  readonly items: number;
  readonly readyAt: number;
  /**
   * Calendar days in the time zone of the period, not full spans of 24 hours.
   */
  readonly daysWaiting: number;
  /** Undefined if the member may not see amounts. */
  readonly balance: number | undefined;
  /**
   * Undefined under the same condition as the balance, and 0 if the shop does not charge for
   * storage.
   */
  readonly storageFee: number | undefined;
  /**
   * Null if no contact was recorded during the current cycle.
   */
  readonly lastContactAt: number | null;
  readonly reminders: number;
}

const shape = {
  ...pick(cases, 'id', 'balance'),
  reference: string(),
  readyAt: timestamp(),
  customer: nullable(string()),
  phone: nullable(string()),
  items: integer(),
  lastContactAt: nullable(timestamp()),
  reminders: integer(),
};

/** Repairs that have waited for at least so many days, the longest first. */
export async function readUncollected(
  read: Reader,
  viewer: ReportViewer,
  { period: { zone }, branchId, technicianId, categoryId, minDays }: ReportFilters,
): Promise<UncollectedRepair[]> {
  const settings = await readTenantSettings(read, viewer.tenantId);
  // The shop's setting counts full spans of 24 hours back from now. minDays counts calendar days
  // instead: on 9 March 2026, 20 days give the last millisecond of 17 February, so a repair that
  // became ready late on that day is still found.
  const readyBefore =
    minDays === undefined
      ? viewer.now - uncollectedDaysSetting.of(settings) * DAY
      : startOfDay(addDays(dayOf(viewer.now, zone), 1 - minDays), zone) - 1;
  // Counting in subqueries keeps one row for each repair, however many devices, contacts and
  // messages it has. Messages that are queued, cancelled or failed are no reminders. The left join
  // keeps repairs for which no customer is found. A category selects whole repairs, so items still
  // counts the devices of other categories.
  const rows = await read.all(
    sql`SELECT c.id, c.balance, ${shownReferenceIn(sql`c.current_cycle`)} AS reference, c.ready_at,
          cu.name AS customer, ${numberToCall} AS phone,
          (SELECT count(*) FROM ${caseItems} i
            WHERE i.case_id = c.id AND ${ofCurrentCycle('i')} AND ${notDeleted('i')}) AS items,
          (SELECT max(k.occurred_at) FROM ${caseContacts} k
            WHERE k.case_id = c.id AND ${notDeleted('k')} AND ${inCurrentCycle(sql`k.occurred_at`)}) AS last_contact_at,
          (SELECT count(*) FROM ${messages} m
            WHERE m.case_id = c.id AND ${notDeleted('m')} AND ${inCurrentCycle(sql`m.created_at`)}
              AND m.event = 'uncollected_reminder' AND m.status NOT IN ('queued', 'cancelled', 'failed')) AS reminders
        FROM ${cases} c LEFT JOIN ${customers} cu ON cu.id = c.customer_id
        WHERE ${every(
          countsFor(viewer),
          sql`c.status = 'ready_for_pickup' AND c.ready_at <= ${readyBefore}`,
          branchId && sql`c.branch_id = ${branchId}`,
          technicianId && sql`c.technician_id = ${technicianId}`,
          categoryId && withCategory(categoryId),
        )}
        ORDER BY c.ready_at, c.id`,
    shape,
  );
  const seesMoney = viewer.may.has('payments.view') || viewer.may.has('reports.financial');
  return rows.map((repair) => {
    // As the reminder says it to the customer.
    const daysWaiting = calendarDaysSince(repair.readyAt, viewer.now, zone);
    // The row has to be spread first, so that the balance below replaces the one that was read.
    return {
      ...repair,
      daysWaiting,
      balance: seesMoney ? repair.balance : undefined,
      storageFee: seesMoney ? storageFee(daysWaiting, settings) : undefined,
    };
  });
}
