/*
 * Turns the chosen filters into labelled phrases in the reader's language, in the order of their
 * keys. Filters with an entry in readNames are looked up in the database, and the rest go through
 * written().
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import type { Reader } from '#core/db/database.ts';
import type { Formats } from '#core/l10n/formats.ts';
import { labelled } from '#core/l10n/messages.ts';
import type { Text, Translate } from '#core/l10n/text.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import {
  type NameOf,
  readBranchNames,
  readCategoryNames,
  readPartCategoryNames,
  readSupplierNames,
  readTechnicianNames,
} from '../names.ts';
import type { ChosenFilterKey, ChosenFilters } from '../report/filters.ts';
import { filterTitles } from '../report/titles.ts';

/** Finds the names for filters that are stored as ids. */
const readNames: Partial<
  Record<ChosenFilterKey, (read: Reader, shop: OfShop) => Promise<NameOf<string | Text>>>
> = {
  branchId: readBranchNames,
  technicianId: readTechnicianNames,
  categoryId: readCategoryNames,
  partCategoryId: readPartCategoryNames,
  supplierId: readSupplierNames,
};

interface Words {
  readonly t: Translate;
  readonly format: Formats;
}

/** Describes the filters of a report for a printed page: `Technicien : Karim` */
export async function describeFilters(
  read: Reader,
  tenantId: string,
  chosen: ChosenFilters,
  { t, format }: Words,
): Promise<string[]> {
  const words: string[] = [];
  for (const [key, value] of Object.entries(chosen) as [ChosenFilterKey, string | number | undefined][]) {
    if (value === undefined) continue;
    const nameOf = await readNames[key]?.(read, { tenantId });
    // The fallback also applies when a lookup gives no name for an id, and the id is then treated
    // like a code.
    const name = nameOf?.(String(value)) ?? written(key, value, { t, format });
    // A name is either a plain string, used as it is, or a Text that still has to be translated.
    words.push(
      t(labelled, { label: t(filterTitles[key]), value: typeof name === 'string' ? name : t(name) }),
    );
  }
  return words;
}

/**
 * Any key other than the two minimums is looked up among the payment methods, so a new filter of
 * another kind needs its own case here or an entry in readNames.
 */
function written(key: ChosenFilterKey, value: string | number, { t, format }: Words): string {
  if (key === 'minAmount') return `≥ ${format.money(Number(value))}`;
  if (key === 'minDays') return `≥ ${format.quantity(Number(value))}`;
  return nameOfCode(t, paymentMethods, String(value));
}
