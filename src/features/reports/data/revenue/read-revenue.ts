/*
 * Works out what was received and what was billed in a period from three lists: payments, the
 * devices of repairs that ended, and sales. Both kinds of amounts are summed into the same time
 * buckets, so that they can be set side by side. The filters do not reach every list: the payment
 * method narrows payments alone, while a technician or category narrows the devices and leaves out
 * sales altogether. Money paid on account for sales on credit comes from a query of its own and
 * enters only the figure for sales, not the collected total.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { money, string } from '#core/db/column.ts';
import { rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { Text } from '#core/l10n/text.ts';
import { withAccountPayment } from '#core/money/paid-on-account.ts';
import type { Day } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { receivedIn } from '../money-received.ts';
import { readCategoryNames, readTechnicianNames } from '../names.ts';
import type { ReportFilters } from '../report/filters.ts';
import type { ReportViewer } from '../report/report.ts';
import { listReportedCycles } from '../reported-cycles.ts';
import { soldIn, withSales } from '../sales-made.ts';
import { sumsBy } from '../sums-by.ts';
import { type Grain, timeBuckets } from '../time-buckets.ts';

/** The money that was received, and the amounts that were billed. */
export interface Revenue {
  /** Less refunds. */
  readonly collected: number;
  /**
   * Positive here: refunds are stored as negative amounts, and the sign is turned when they are
   * summed.
   */
  readonly refunds: number;
  /**
   * Refunds count as payments too.
   */
  readonly paymentCount: number;
  /** Delivered repairs, and sales. */
  readonly billed: number;
  /**
   * `collected` includes what was paid on account, so it can differ from 0 in a period without any
   * sale.
   */
  readonly sales: { readonly count: number; readonly billed: number; readonly collected: number };
  /** Whether a filter limits only what was billed, or only what was collected. */
  readonly isLimitedInPart: boolean;
  readonly grain: Grain;
  /** By day, week or month, in order. */
  readonly series: readonly { readonly from: Day; readonly collected: number; readonly billed: number }[];
  /**
   * A method without a label appears under its stored code, hence `string` beside `Text`.
   */
  readonly byMethod: readonly Share<string | Text>[];
  /** The amounts billed for repairs, the largest first. Null stands for repairs without a technician. */
  readonly byTechnician: readonly Share<string | null>[];
  readonly byCategory: readonly Share<Text | null>[];
}

interface Share<Name> {
  readonly name: Name;
  readonly amount: number;
}

export async function readRevenueReport(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<Revenue> {
  const { period, technicianId, categoryId, method } = filters;
  const grain = grainOf(period);
  // The series is built from `keys` and not from the payments, so a bucket without money still
  // appears, with zeros.
  const { keys, keyOf } = timeBuckets(period, grain);
  const received = await listReceived(read, viewer, filters);
  const repaired = await listBilledDevices(read, viewer, filters);
  const sold = await listSales(read, viewer, filters);

  const collected = sumsBy(received, ({ receivedAt }) => keyOf(receivedAt), amountOf);
  // Repairs count when they ended, and sales when they were made. The `billed` total below is
  // summed from this map.
  const billed = sumsBy([...repaired, ...sold], ({ at }) => keyOf(at), amountOf);
  // The default sort compares the pairs as strings, so `byMethod` follows the codes of the methods
  // and not the amounts.
  return {
    collected: sumOf(received, amountOf),
    refunds: -sumOf(
      received.filter(({ type }) => type === 'refund'),
      amountOf,
    ),
    paymentCount: received.length,
    billed: sumOf([...billed.values()]),
    sales: {
      count: sold.length,
      billed: sumOf(sold, amountOf),
      collected:
        sumOf(
          received.filter(({ saleId }) => saleId !== null),
          amountOf,
        ) + (await readPaidLater(read, viewer, filters)),
    },
    isLimitedInPart: viewer.seesRepairs === 'all' && Boolean(technicianId ?? categoryId ?? method),
    grain,
    series: keys.map((from) => ({
      from,
      collected: collected.get(from) ?? 0,
      billed: billed.get(from) ?? 0,
    })),
    byMethod: [...sumsBy(received, ({ method }) => method, amountOf)].sort().map(([method, amount]) => ({
      name: paymentMethods.has(method) ? paymentMethods.labels[method] : method,
      amount,
    })),
    byTechnician: shares(
      repaired,
      ({ technicianId }) => technicianId,
      await readTechnicianNames(read, viewer),
    ),
    byCategory: shares(repaired, ({ categoryId }) => categoryId, await readCategoryNames(read, viewer)),
  };
}

const amountOf = ({ amount }: { readonly amount: number }) => amount;

/** Chooses the length of the columns, so that a chart has about thirty at most. */
function grainOf({ from, to }: Period): Grain {
  // Both ends belong to the period, hence the added day: from the 1st to the 28th of February are
  // 27 + 1 = 28 days.
  const days = (Date.parse(to) - Date.parse(from)) / DAY + 1;
  if (days <= 31) return 'day';
  // 180 days still make about 26 weeks; from 181 days on, the columns are months.
  return days <= 180 ? 'week' : 'month';
}

/**
 * Technician and category are not looked at, so what was collected stays the same under these
 * filters.
 */
function listReceived(read: Reader, viewer: ReportViewer, { period, branchId, method }: ReportFilters) {
  return read.all(
    sql`SELECT p.received_at, p.amount, p.method, p.type, p.sale_id FROM ${payments} p
        WHERE ${every(
          receivedIn(period, viewer),
          branchId && sql`p.branch_id = ${branchId}`,
          method && sql`p.method = ${method}`,
        )}`,
    { ...pick(payments, 'receivedAt', 'amount', 'type', 'saleId'), method: string() },
  );
}

/** What customers have paid on account for sales on credit, less what they got back of it. */
async function readPaidLater(
  read: Reader,
  viewer: ReportViewer,
  { period, branchId, method }: ReportFilters,
): Promise<number> {
  // Members who do not see all repairs get no sales either, so nothing paid for sales may show up
  // for them.
  if (viewer.seesRepairs !== 'all') return 0;
  // A sum over no rows is null in SQL, which `coalesce` turns into 0. Without GROUP BY there is
  // exactly one row, on which the `!` below relies. The method is compared on the joined `a`, not
  // on the payment `p`.
  const paid = await read.first(
    sql`SELECT coalesce(sum(p.amount), 0) AS amount FROM ${payments} p ${withAccountPayment}
        WHERE a.id IS NOT NULL AND ${every(
          rowsInReach(viewer, 'p'),
          within(periodBounds(period), sql`p.received_at`),
          branchId && sql`p.branch_id = ${branchId}`,
          method && sql`a.method = ${method}`,
        )}`,
    { amount: money() },
  );
  return paid!.amount;
}

/**
 * A part of what a cycle billed. The technician and the date belong to the cycle, the category to
 * the device.
 */
interface BilledDevice {
  readonly at: number;
  readonly amount: number;
  readonly technicianId: string | null;
  readonly categoryId: string | null;
}

/** The amount billed for each device, dated on the day when its repair ended. */
async function listBilledDevices(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<BilledDevice[]> {
  const { categoryId } = filters;
  // Period, branch and technician are applied to whole cycles here. The category has to wait until
  // the cycles are split, because one cycle can hold devices of different categories.
  const cycles = await listReportedCycles(read, viewer, filters);
  return cycles
    .flatMap(({ closedAt, billed, technicianId, devices }) => {
      // A cycle without devices keeps its whole amount in a single entry, or the money would be
      // missing from the totals. Its category is null, so any category filter removes it.
      const billedOnes =
        devices.length > 0
          ? devices.map(({ deviceCategoryId, billedShare }) => ({
              categoryId: deviceCategoryId,
              amount: billedShare,
            }))
          : [{ categoryId: null, amount: billed }];
      return billedOnes.map((one) => ({ ...one, at: closedAt, technicianId }));
    })
    .filter((device) => categoryId === undefined || device.categoryId === categoryId);
}

async function listSales(read: Reader, viewer: ReportViewer, filters: ReportFilters) {
  // Returns before the query when a technician or category is chosen, as sales have neither.
  if (!withSales(filters, viewer)) return [];
  return read.all(
    sql`SELECT s.sold_at AS at, s.total AS amount FROM ${sales} s WHERE ${soldIn(filters, viewer)}`,
    { at: sales.columns.soldAt, amount: sales.columns.total },
  );
}

/** The largest comes first. Among equal ones, the one without a name comes last. */
function shares<Name>(
  devices: readonly BilledDevice[],
  keyOf: (device: BilledDevice) => string | null,
  nameOf: (key: string | null) => Name,
): Share<Name>[] {
  // Equal amounts give 0, and the second term decides: null against a name is 1 - 0 = 1, which
  // puts null behind. A null with 500 still precedes a name with 0.
  return [...sumsBy(devices, keyOf, amountOf)]
    .sort(
      ([one, amount], [other, otherAmount]) =>
        otherAmount - amount || Number(one === null) - Number(other === null),
    )
    .map(([key, amount]) => ({ name: nameOf(key), amount }));
}
