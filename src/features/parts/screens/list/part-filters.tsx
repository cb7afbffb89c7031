/*
 * Renders the filter controls of the parts list: chips for the stock level, chips for two yes/no
 * flags, and menus for category, supplier, quality and brand. It keeps no state of its own. What
 * is selected comes from `filter`, and a choice goes back through `change` as a patch with just
 * the fields of that control. The list then passes the new filter down, which moves the selection.
 * Categories, suppliers and brands are watched from providers, while the qualities are a fixed
 * list of codes.
 */
import { partQualities } from '#core/codes/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { none, noneFeminine } from '#core/l10n/messages.ts';
import { useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { ChoiceChips, FilterChips } from '#core/ui/chips/filter-chips.tsx';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { codeOptions, namedOptions } from '#core/ui/fields/option.ts';
import { stockLevelLabels } from '../../components/stock-level-badge.tsx';
import type { PartListFilter } from '../../data/catalogue/part-list.ts';
import {
  partBrandsProvider,
  partCategoriesProvider,
  partSuppliersProvider,
} from '../../data/catalogue/part-options.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { partFields } from '../../texts.ts';
import { negativeStock, showInactive } from './texts.ts';

interface PartFiltersProps {
  list: ListInUse<PartListFilter, PartSummary>;
}

export function PartFilters({ list: { filter, change } }: PartFiltersProps) {
  const t = useText();
  // Until a provider has data, its menu gets an empty list of options instead of holding up the
  // other filters. Category names go through `t`, unlike supplier and brand names.
  const categories = useWatch(partCategoriesProvider).data ?? [];
  const suppliers = useWatch(partSuppliersProvider).data ?? [];
  // Brands are plain strings without an id, so the text itself is both the value in the filter and
  // the label.
  const brands = useWatch(partBrandsProvider).data ?? [];
  // The chips work with one set, the filter with two booleans. The set is built anew from the
  // filter on each render, and `onChange` writes both booleans back together. With only
  // `negativeOnly` on, choosing the other chip gives {negative, inactive}, so both become true;
  // clearing both gives false twice.
  const flags = new Set<'negative' | 'inactive'>();
  if (filter.negativeOnly) flags.add('negative');
  if (filter.showInactive) flags.add('inactive');
  // Only `low` and `out` have a chip, so a level of `ok` is passed as undefined and no chip is
  // selected.
  return (
    <>
      <ChoiceChips
        options={(['low', 'out'] as const).map((value) => ({ value, label: t(stockLevelLabels[value]) }))}
        value={filter.level === 'ok' ? undefined : filter.level}
        onChange={(level) => change({ level })}
        testId="parts-filter-level"
      />
      <FilterChips
        options={[
          { value: 'negative', label: t(negativeStock) },
          { value: 'inactive', label: t(showInactive) },
        ]}
        selected={flags}
        onChange={(chosen) =>
          change({ negativeOnly: chosen.has('negative'), showInactive: chosen.has('inactive') })
        }
        testId="parts-filter-flags"
      />
      <FilterMenu
        noneLabel={t(noneFeminine)}
        label={t(partFields.category)}
        options={categories.map(({ id, name }) => ({ value: id, label: t(name) }))}
        value={filter.categoryId}
        onChange={(categoryId) => change({ categoryId })}
        testId="parts-filter-category"
      />
      <FilterMenu
        noneLabel={t(none)}
        label={t(partFields.supplier)}
        options={namedOptions(suppliers)}
        value={filter.supplierId}
        onChange={(supplierId) => change({ supplierId })}
        testId="parts-filter-supplier"
      />
      <FilterMenu
        noneLabel={t(noneFeminine)}
        label={t(partFields.quality)}
        options={codeOptions(t, partQualities)}
        value={filter.quality}
        onChange={(quality) => change({ quality })}
        testId="parts-filter-quality"
      />
      <FilterMenu
        noneLabel={t(noneFeminine)}
        label={t(partFields.brand)}
        options={brands.map((brand) => ({ value: brand, label: brand }))}
        value={filter.brand}
        onChange={(brand) => change({ brand })}
        testId="parts-filter-brand"
      />
    </>
  );
}
