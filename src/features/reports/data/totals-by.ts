import { groupBy } from '#core/data/group-by.ts';
import type { NameOf } from './names.ts';

interface Order<Name, Totals> {
  readonly named: NameOf<Name>;
  /** The figures by which the groups are sorted, the largest first. */
  readonly largest: readonly (keyof Totals)[];
}

/**
 * Calculates totals for groups of rows. Among equal groups, the one without a key comes last.
 *
 *     totalsBy(devices, ({ categoryId }) => categoryId, sumUp, { named: categoryOf, largest: ['billed'] })
 */
export function totalsBy<T, Totals extends object, Name>(
  rows: readonly T[],
  keyOf: (row: T) => string | null,
  sumUp: (rows: readonly T[]) => Totals,
  { named, largest }: Order<Name, Totals>,
): (Totals & { readonly name: Name | null })[] {
  const groups = [...groupBy(rows, (row) => keyOf(row) ?? '')].map(([key, own]) => ({
    ...sumUp(own),
    name: named(key || null),
  }));
  return groups.sort((a, b) => {
    const figure = largest.find((one) => a[one] !== b[one]);
    if (figure) return Number(b[figure]) - Number(a[figure]);
    return Number(a.name === null) - Number(b.name === null);
  });
}
