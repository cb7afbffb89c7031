/*
 * Compares what customers accepted with what they were finally charged, for each device of the
 * reported visits. One list of devices is read and sorted, and the total and both groupings are
 * summed from it, so they agree with each other. The gap is positive when the final price is
 * higher. Percentages are in hundredths of a percent.
 */
import { compareTexts } from '#core/data/compare-texts.ts';
import { sumOf } from '#core/data/group-by.ts';
import { uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import type { Text } from '#core/l10n/text.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { overrunThresholdSetting } from '#features/cases/data/index.ts';
import { readCategoryNames, readTechnicianNames } from '../names.ts';
import type { ReportFilters } from '../report/filters.ts';
import { percentageOf } from '../report/percentage.ts';
import type { ReportViewer } from '../report/report.ts';
import { listReportedCycles } from '../reported-cycles.ts';
import { totalsBy } from '../totals-by.ts';

export interface PriceGaps {
  readonly total: PriceGap;
  readonly byTechnician: readonly (PriceGap & { readonly name: string | null })[];
  readonly byCategory: readonly (PriceGap & { readonly name: Text | null })[];
  /** The largest difference first. */
  readonly devices: readonly PricedDevice[];
}

/** How much final prices differ from those that customers had accepted. */
export interface PriceGap {
  readonly items: number;
  readonly agreed: number;
  readonly actual: number;
  /**
   * The sum of signed gaps: a device that became 1,000 cheaper cancels out one that became 1,000
   * dearer.
   */
  readonly gap: number;
  readonly averagePercent: number | null;
  /** The devices whose difference is larger than the shop's settings allow without asking. */
  readonly overThreshold: number;
  /** The devices that got more than one offer. */
  readonly requoted: number;
}

export interface PricedDevice {
  /**
   * The id of the case item, by which the quotes refer to it.
   */
  readonly id: string;
  readonly reference: string;
  readonly labelCode: string;
  readonly closedAt: number;
  /**
   * Comes from the visit, so its devices share a technician, while the category belongs to the
   * device itself.
   */
  readonly technicianId: string | null;
  readonly categoryId: string | null;
  readonly agreed: number;
  readonly actual: number;
  readonly gap: number;
  /**
   * Null if the device was agreed to be free, as there is nothing to take a share of.
   */
  readonly gapPercent: number | null;
  readonly isOverThreshold: boolean;
  readonly isRequoted: boolean;
}

export async function readPriceGap(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<PriceGaps> {
  const devices = await listPricedDevices(read, viewer, filters);
  return {
    total: sumUp(devices),
    byTechnician: totalsBy(devices, ({ technicianId }) => technicianId, sumUp, {
      named: await readTechnicianNames(read, viewer),
      largest: ['gap'],
    }),
    byCategory: totalsBy(devices, ({ categoryId }) => categoryId, sumUp, {
      named: await readCategoryNames(read, viewer),
      largest: ['gap'],
    }),
    devices,
  };
}

/** The repaired devices whose price had been accepted before. */
async function listPricedDevices(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<PricedDevice[]> {
  // In whole percent, unlike the percentages of the report.
  const threshold = overrunThresholdSetting.of(await readTenantSettings(read, viewer.tenantId));
  // Covers the quotes of the whole shop, whatever the period or filters; it merely serves to look
  // up the devices found below.
  const requoted = await readRequoted(read, viewer);
  const cycles = await listReportedCycles(read, viewer, filters);
  // The category is checked here because a visit can hold devices of several categories. Equal
  // gaps are ordered by reference and then by label, so that the order doesn't depend on how the
  // rows were read.
  return cycles
    .filter(({ outcome }) => outcome === 'delivered')
    .flatMap(({ reference, closedAt, technicianId, devices }) =>
      devices.flatMap(
        ({ id, labelCode, deviceCategoryId: categoryId, decision, agreedPrice, actualPrice }) => {
          // Null means that no price was agreed, so there is nothing to compare. A price of 0 was
          // agreed and stays in.
          if (decision !== 'accepted' || agreedPrice === null) return [];
          const gap = actualPrice - agreedPrice;
          // The threshold is checked with the exact amounts, because `gapPercent` is rounded: with
          // 10 % allowed, 1,001 on 10,000 gives 100,100 > 100,000 and is over, yet its percentage
          // reads 1,000. Free devices are excluded, as any charge would otherwise exceed a
          // threshold of 0. Cheaper ones have a negative gap and don't count as over.
          return {
            id,
            reference,
            labelCode,
            closedAt,
            technicianId,
            categoryId,
            agreed: agreedPrice,
            actual: actualPrice,
            gap,
            gapPercent: percentageOf(gap, agreedPrice),
            isOverThreshold: agreedPrice > 0 && gap * 100 > agreedPrice * threshold,
            isRequoted: requoted.has(id),
          };
        },
      ),
    )
    .filter((device) => filters.categoryId === undefined || device.categoryId === filters.categoryId)
    .sort(
      (a, b) =>
        b.gap - a.gap || compareTexts(a.reference, b.reference) || compareTexts(a.labelCode, b.labelCode),
    );
}

/**
 * A device with a single live quote has no row in the result, since the first offer is not a new
 * one.
 */
async function readRequoted(read: Reader, { tenantId }: ReportViewer): Promise<ReadonlySet<string>> {
  const devices = await read.all(
    sql`SELECT case_item_id AS id FROM ${quoteVersions} WHERE ${liveRowsOf(tenantId)}
        GROUP BY case_item_id HAVING count(*) > 1`,
    { id: uuid() },
  );
  return new Set(devices.map(({ id }) => id));
}

/**
 * Averages the percentages with equal weight for each device. For 10,000 that became 11,000 and
 * 1,000 that became 1,200, these are 1,000 and 2,000: 3,000 of 2 × 10,000 gives 1,500, or 15 %,
 * while the sums alone would give about 10.9 %. Devices without a percentage are left out of the
 * count as well, so they don't pull the average towards zero.
 */
function sumUp(devices: readonly PricedDevice[]): PriceGap {
  const percents = devices.flatMap(({ gapPercent }) => gapPercent ?? []);
  return {
    items: devices.length,
    agreed: sumOf(devices, ({ agreed }) => agreed),
    actual: sumOf(devices, ({ actual }) => actual),
    gap: sumOf(devices, ({ gap }) => gap),
    averagePercent: percentageOf(sumOf(percents), percents.length * 10_000),
    overThreshold: devices.filter(({ isOverThreshold }) => isOverThreshold).length,
    requoted: devices.filter(({ isRequoted }) => isRequoted).length,
  };
}
