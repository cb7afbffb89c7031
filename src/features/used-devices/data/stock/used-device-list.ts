/*
 * Builds the list of bought devices, its filter and the counts per status. `filteredBy` turns a
 * filter into one SQL condition, which the list uses for its rows and its total, and which the
 * search for devices on sale shares. The conditions refer to the table by the alias `d`, so a
 * query that uses them must give it that name. The counts ignore the filter and depend on the
 * viewer's reach alone.
 */
import type { UsedDeviceStatus } from '#core/codes/used-devices.ts';
import { integer } from '#core/db/column.ts';
import { rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { hasNumber, isNumber } from '#core/db/number-search.ts';
import { countRows } from '#core/db/read-rows.ts';
import { contains } from '#core/db/search.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { service } from '#core/providers/index.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { type OfShop, type Viewer, viewerProvider } from '#core/shop/viewer.ts';
import { type Period, periodBounds, refreshPeriod } from '#core/time/period.ts';
import { listUsedDevices } from './used-device.ts';

export interface UsedDeviceFilter extends ListFilter {
  readonly status: UsedDeviceStatus | undefined;
  readonly categoryId: string | undefined;
  readonly purchased: Period | undefined;
}

export const everyUsedDevice: UsedDeviceFilter = {
  search: '',
  status: undefined,
  categoryId: undefined,
  purchased: undefined,
};

/** The devices that the shop bought, filtered by search, status, category and day of purchase. */
export const usedDeviceList = filteredList('usedDeviceList', {
  owner: viewerProvider,
  unfiltered: everyUsedDevice,
  where: filteredBy,
  rows: listUsedDevices,
  meant: (search) => isNumber(sql`reference`, search),
  totals: async (read: Reader, where: Sql) => ({
    count: await countRows(read, sql`${usedDevices} d WHERE ${where}`),
  }),
  keepsFilter: true,
});

/**
 * Lives as long as the page is open. When it is left, the status filter is cleared for the next visit, while other
 * filters stay.
 */
export const usedDevicesVisitProvider = service(
  'usedDevicesVisit',
  (ref) => {
    // Copies the filter and clears the status only, so search, category and period survive the
    // visit.
    ref.onDispose(() => ref.set(usedDeviceList.filter, (filter) => ({ ...filter, status: undefined })));
  },
  { whileWatched: true },
);

/**
 * Fields that are absent or undefined add no condition, so an empty filter leaves just the
 * viewer's reach. `now` matters only together with `purchased`; callers that filter by no period
 * can pass 0.
 */
export function filteredBy(viewer: Viewer, filter: Partial<UsedDeviceFilter>, now: number): Sql {
  const { search = '', status, categoryId, purchased } = filter;
  return every(
    rowsInReach(viewer, 'd'),
    status && sql`status = ${status}`,
    categoryId && sql`device_category_id = ${categoryId}`,
    purchased && within(periodBounds(refreshPeriod(purchased, now)), sql`purchased_at`),
    meant(viewer, search),
  );
}

/**
 * A condition: the devices match a typed text. Only members who may see sellers find devices by the seller's name.
 */
function meant({ seesSellers }: Viewer, search: string): Sql | undefined {
  // A search of nothing but blanks or marks sets no condition, and so finds every device.
  const text = withoutMarks(search).trim();
  if (!text) return undefined;
  // Brand and model are searched as one text: `Nova` and `X2` give `Nova X2`. In SQL, joining with
  // NULL gives NULL, so without `coalesce` a device with no brand could not be found by its model.
  const name = sql`trim(coalesce(brand, '') || ' ' || coalesce(model, ''))`;
  const found = sql`${hasNumber(sql`reference`, text)} OR ${contains([name, sql`storage`, sql`color`], text)}
    OR ${contains(sql`serial_imei`, text)}`;
  // The parentheses hold the alternatives together when this is joined to other conditions with
  // AND. Otherwise a match on the serial number could bypass the viewer's reach.
  return seesSellers ? sql`(${found} OR ${contains(sql`seller_name`, text)})` : sql`(${found})`;
}

/** How many devices have each status, whatever the filter. */
export const usedDeviceCountsProvider = shopQuery('usedDeviceCounts', new Map(), countByStatus);

/**
 * A status that no device has is missing from the map, not 0.
 */
async function countByStatus(read: Reader, viewer: OfShop): Promise<ReadonlyMap<UsedDeviceStatus, number>> {
  const counts = await read.all(
    sql`SELECT status, count(*) AS count FROM ${usedDevices} d WHERE ${rowsInReach(viewer, 'd')} GROUP BY status`,
    { ...pick(usedDevices, 'status'), count: integer() },
  );
  const byStatus = new Map<UsedDeviceStatus, number>();
  // Adds to what is there, so two rows read as the same status, say with 3 and 2, give 5.
  for (const { status, count } of counts) byStatus.set(status, (byStatus.get(status) ?? 0) + count);
  return byStatus;
}
