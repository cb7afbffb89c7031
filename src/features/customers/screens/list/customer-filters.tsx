/*
 * Shows the filters of the customer list: chips that are on or off, and menus for one tag and one
 * wilaya. The chosen values live in the list's filter, not here; each control reads its value from
 * there and reports a change through `change`. The menus get their options from providers.
 */
import { useText } from '#core/l10n/language.ts';
import { all, allFeminine } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { FilterChips } from '#core/ui/chips/filter-chips.tsx';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import {
  customerTagOptionsProvider,
  customerWilayaOptionsProvider,
} from '../../data/customer-filter-options.ts';
import type { CustomerListFilter, CustomerSummary } from '../../data/customer-list.ts';
import { vip, wilaya } from '../../texts.ts';
import { activeCase, blacklisted, withDebt } from './texts.ts';

/**
 * Each key is both the name of a field in the filter and the value of its chip. The order here is
 * the order of the chips.
 */
const flags = {
  withDebt,
  activeCase,
  vip,
  blacklisted,
};

type Flag = keyof typeof flags;

/**
 * `Object.keys` is typed as plain strings, hence the cast. When the chips change, all these flags
 * are written at once, so one that was switched off becomes false rather than keeping its old
 * value.
 */
const flagNames = Object.keys(flags) as Flag[];

const tag = text('Tag', 'Tag', 'وسم');

interface CustomerFiltersProps {
  list: ListInUse<CustomerListFilter, CustomerSummary>;
}

/** The filters above the customers. Tags and provinces are offered once a customer has one. */
export function CustomerFilters({ list: { filter, change } }: CustomerFiltersProps) {
  const t = useText();
  // Without data, such as while loading, there are no options, and the menu stays away unless a
  // tag is already chosen.
  const tags = useWatch(customerTagOptionsProvider).data ?? [];
  const wilayas = useWatch(customerWilayaOptionsProvider).data ?? [];
  return (
    <>
      <FilterChips
        options={flagNames.map((value) => ({ value, label: t(flags[value]) }))}
        selected={new Set(flagNames.filter((flag) => filter[flag]))}
        onChange={(chosen) =>
          change(
            Object.fromEntries(flagNames.map((flag) => [flag, chosen.has(flag)])) as Record<Flag, boolean>,
          )
        }
      />
      <Choice
        label={t(tag)}
        noneLabel={t(all)}
        options={tags}
        value={filter.tag}
        onChange={(chosen) => change({ tag: chosen })}
        testId="customers-filter-tag"
      />
      <Choice
        label={t(wilaya)}
        noneLabel={t(allFeminine)}
        options={wilayas}
        value={filter.wilaya}
        onChange={(chosen) => change({ wilaya: chosen })}
        testId="customers-filter-wilaya"
      />
    </>
  );
}

interface ChoiceProps {
  label: string;
  noneLabel: string;
  options: readonly string[];
  /**
   * Undefined means that nothing is filtered.
   */
  value: string | undefined;
  onChange: (value: string | undefined) => void;
  testId: string;
}

/**
 * A menu for one value, which is also its own label.
 */
function Choice({ options, value, ...menu }: ChoiceProps) {
  // Keeps a chosen value on offer even if the options lack it. With the options ami and the value
  // vip, the menu offers ami and vip, so the active filter stays visible and can be taken back.
  const offered = value === undefined || options.includes(value) ? options : [...options, value];
  // Nothing to choose and nothing chosen: no menu.
  if (offered.length === 0) return null;
  return (
    <FilterMenu
      {...menu}
      options={offered.map((option) => ({ value: option, label: option }))}
      value={value}
    />
  );
}
