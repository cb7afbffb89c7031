import type { ChosenFilters, ReportFilterKey, ReportFilters } from '../report/filters.ts';

type Query = Readonly<Record<string, string | undefined>>;

/** The names of the filters in the address with which the app requests a report as a file. */
const names: Readonly<Record<keyof ChosenFilters, string>> = {
  branchId: 'branch_id',
  technicianId: 'technician_id',
  categoryId: 'category_id',
  partCategoryId: 'category_id',
  method: 'method',
  supplierId: 'supplier_id',
  tag: 'tag',
  minAmount: 'min_amount',
  minDays: 'min_days',
};

/** Writes the filters of a report into such an address. */
export function writeReportQuery(keys: readonly ReportFilterKey[], filters: ReportFilters): Query {
  const entries = keys.flatMap((key): [string, string][] => {
    if (key === 'period')
      return [
        ['from', filters.period.from],
        ['to', filters.period.to],
      ];
    return filters[key] === undefined ? [] : [[names[key], String(filters[key])]];
  });
  return Object.fromEntries(entries);
}

/** Reads the filters from such an address, except for the period. */
export function readReportQuery(keys: readonly ReportFilterKey[], query: Query): ChosenFilters {
  const entries = keys.flatMap((key) => {
    const given = key === 'period' ? undefined : query[names[key]];
    if (!given) return [];
    return [[key, key === 'minAmount' || key === 'minDays' ? Number(given) : given]];
  });
  return Object.fromEntries(entries);
}
