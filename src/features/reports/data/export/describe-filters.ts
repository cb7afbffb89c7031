import { paymentMethods } from '#core/codes/payments.ts';
import { string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { users } from '#core/db/tables/users.ts';
import type { Formats } from '#core/l10n/formats.ts';
import { labelled } from '#core/l10n/messages.ts';
import type { Translate } from '#core/l10n/text.ts';
import type { ChosenFilterKey, ChosenFilters } from '../report/filters.ts';
import { filterTitles } from '../report/titles.ts';

/** Where what was chosen has its name. */
const tables: Partial<Record<ChosenFilterKey, SyncedTable>> = {
  branchId: branches,
  technicianId: users,
  categoryId: deviceCategories,
  partCategoryId: partCategories,
  supplierId: suppliers,
};

interface Words {
  readonly t: Translate;
  readonly format: Formats;
}

/** What a report is narrowed to, for who reads it on paper: `Technicien : Karim` */
export async function describeFilters(
  read: Reader,
  tenantId: string,
  chosen: ChosenFilters,
  { t, format }: Words,
): Promise<string[]> {
  const words: string[] = [];
  for (const [key, value] of Object.entries(chosen) as [ChosenFilterKey, string | number | undefined][]) {
    if (value === undefined) continue;
    const table = tables[key];
    const named = sql`SELECT name FROM ${table ?? users} WHERE tenant_id = ${tenantId} AND id = ${value}`;
    const name = table && (await read.first(named, { name: string() }))?.name;
    words.push(
      t(labelled, { label: t(filterTitles[key]), value: name ?? written(key, value, { t, format }) }),
    );
  }
  return words;
}

function written(key: ChosenFilterKey, value: string | number, { t, format }: Words): string {
  if (key === 'minAmount') return `≥ ${format.money(Number(value))}`;
  if (key === 'minDays') return `≥ ${format.quantity(Number(value))}`;
  return paymentMethods.has(value) ? t(paymentMethods.labels[value]) : String(value);
}
