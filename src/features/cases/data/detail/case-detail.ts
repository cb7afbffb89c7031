import { type CaseStatus, isGivenUp } from '#core/codes/cases.ts';
import { boolean, nullable, string } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { type CaseFeeLine, readFeeLines } from '#core/money/case-fees.ts';
import { branchNameOf } from '#core/shop/branch-names.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { withPayments } from '#features/payments/data/index.ts';
import { type CaseSummary, readCases } from '../case-summary.ts';
import { type CaseDevice, readCaseDevices } from './case-device.ts';

/** One repair with all that its own page shows. */
export interface CaseDetail {
  readonly summary: CaseSummary;
  /**
   * The devices of all cycles, the first cycle first. `devicesOfCurrentCycle` picks those that are in the shop now.
   */
  readonly devices: readonly CaseDevice[];
  /** Its changes of status, newest first. */
  readonly history: readonly CaseStatusChange[];
  readonly intakeNotes: string | null;
  /** Its number in the program that it was imported from, which stands on the customer's slip. */
  readonly legacyReference: string | null;
  readonly feeLines: readonly CaseFeeLine[];
  readonly isCustomerBlacklisted: boolean;
  readonly blacklistReason: string | null;
  /** Money was taken for this repair, even if it was given back since. */
  readonly isPaid: boolean;
  readonly itemIdsWithParts: ReadonlySet<string>;
  readonly createdOffline: boolean;
  /** Null in a shop with a single branch. */
  readonly branchName: string | null;
  readonly warrantyUntil: string | null;
}

export interface CaseStatusChange {
  readonly id: string;
  readonly caseCycleId: string;
  readonly from: CaseStatus | null;
  readonly to: CaseStatus;
  readonly occurredAt: number;
  readonly note: string | null;
  readonly offline: boolean;
}

/** Undefined if there is no such repair, or if this member may not see it. */
export const caseDetailProvider = shopQueryBy('caseDetail', undefined, readCaseDetail);

export async function readCaseDetail(
  read: Reader,
  viewer: Viewer,
  id: string,
): Promise<CaseDetail | undefined> {
  const [summary, facts, devices, history, itemIdsWithParts] = await Promise.all([
    readVisibleCase(read, viewer, id),
    readFacts(read, id),
    readCaseDevices(read, id),
    readHistory(read, id),
    readItemIdsWithParts(read, id),
  ]);
  if (!summary || !facts) return undefined;
  const { extraFeeLines, ...others } = facts;
  return { summary, devices, history, itemIdsWithParts, feeLines: readFeeLines(extraFeeLines), ...others };
}

async function readVisibleCase(read: Reader, viewer: Viewer, id: string): Promise<CaseSummary | undefined> {
  const found = sql`SELECT c.id FROM ${cases} c WHERE c.id = ${id} AND ${visibleTo(viewer)}`;
  return (await readCases(read, found))[0];
}

/** The devices that this cycle is about. A device that came back has a row for each cycle. */
export function devicesOfCurrentCycle({ summary, devices }: Pick<CaseDetail, 'summary' | 'devices'>) {
  return devices.filter(({ cycle }) => cycle === summary.currentCycle);
}

/** Whether every device was found to be beyond repair. */
export function isUnrepairable(detail: Pick<CaseDetail, 'summary' | 'devices'>): boolean {
  const devices = devicesOfCurrentCycle(detail);
  return devices.length > 0 && devices.every(({ decision }) => decision === 'not_repairable');
}

/** Whether no device is repaired this time. Then only diagnosis fees are billed, and no others. */
export function isNothingRepaired(detail: Pick<CaseDetail, 'summary' | 'devices'>): boolean {
  const devices = devicesOfCurrentCycle(detail);
  const isRefused = devices.length > 0 && devices.every(({ decision }) => isGivenUp(decision));
  return isRefused || detail.summary.status === 'cancelled';
}

function readFacts(read: Reader, id: string) {
  const fields = pick(
    cases,
    'intakeNotes',
    'legacyReference',
    'extraFeeLines',
    'createdOffline',
    'warrantyUntil',
  );
  return read.first(
    sql`SELECT ${namesOf(fields, 'c')},
          COALESCE(cu.is_blacklisted, 0) AS is_customer_blacklisted, cu.blacklist_reason,
          ${withPayments(sql`c.id`)} AS is_paid,
          ${branchNameOf(sql`c.branch_id`)} AS branch_name
        FROM ${cases} c LEFT JOIN ${customers} cu ON cu.id = c.customer_id WHERE c.id = ${id}`,
    {
      ...fields,
      isCustomerBlacklisted: boolean(),
      blacklistReason: nullable(string()),
      isPaid: boolean(),
      branchName: nullable(string()),
    },
  );
}

async function readHistory(read: Reader, caseId: string): Promise<CaseStatusChange[]> {
  const rows = await read.all(
    sql`SELECT * FROM ${caseStatusHistory} WHERE case_id = ${caseId} AND ${notDeleted()} ORDER BY occurred_at DESC`,
    caseStatusHistory,
  );
  return rows.map(({ id, caseCycleId, fromStatus: from, toStatus: to, occurredAt, note, offline }) => ({
    id,
    caseCycleId,
    from,
    to,
    occurredAt,
    note,
    offline,
  }));
}

async function readItemIdsWithParts(read: Reader, caseId: string): Promise<ReadonlySet<string>> {
  const rows = await read.all(
    sql`SELECT DISTINCT case_item_id FROM ${caseParts}
        WHERE case_id = ${caseId} AND ${notDeleted()} AND state IN ('used', 'returned')`,
    pick(caseParts, 'caseItemId'),
  );
  return new Set(rows.map(({ caseItemId }) => caseItemId));
}
