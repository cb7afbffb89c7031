/*
 * Shows the controls that narrow the list: status chips, a category menu and a period for the
 * purchase date. They keep no state of their own. Each reads its value from `list.filter` and
 * reports a choice through `list.change`, naming only the field it is about. The categories and
 * the counts per status come from providers, and the controls still render while those have no
 * data yet.
 */
import { usedDeviceStatuses } from '#core/codes/used-devices.ts';
import { sumOf } from '#core/data/group-by.ts';
import { useText } from '#core/l10n/language.ts';
import { all, allFeminine } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import type { UsedDevice } from '../../data/stock/used-device.ts';
import { type UsedDeviceFilter, usedDeviceCountsProvider } from '../../data/stock/used-device-list.ts';
import { boughtOn, category } from '../../texts.ts';

interface UsedDeviceFiltersProps {
  /**
   * The same handle that the screen passes to the page, so a change made here acts on the list
   * shown below it.
   */
  list: ListInUse<UsedDeviceFilter, UsedDevice>;
}

export function UsedDeviceFilters({ list }: UsedDeviceFiltersProps) {
  const t = useText();
  // Until the categories arrive the list is empty. The menu needs at least two of them, so it
  // stays hidden then, and also in a shop with a single category, where there is nothing to
  // choose.
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  const { filter, change } = list;
  return (
    <>
      <StatusChips list={list} />
      {categories.length > 1 && (
        <FilterMenu
          label={t(category)}
          noneLabel={t(allFeminine)}
          options={categories.map(({ id, name }) => ({ value: id, label: t(name) }))}
          value={filter.categoryId}
          onChange={(categoryId) => change({ categoryId })}
          testId="used-devices-category"
        />
      )}
      <PeriodPicker
        label={t(boughtOn)}
        value={filter.purchased}
        onChange={(purchased) => change({ purchased })}
        presets={['today', 'last7', 'last30', 'thisMonth']}
        clearable
        folded
        testId="used-devices-purchased"
      />
    </>
  );
}

/** A chip for each status that there is, with the number of its devices. */
function StatusChips({ list: { filter, change } }: UsedDeviceFiltersProps) {
  const t = useText();
  const format = useFormats();
  // While the counts are not there, each status counts as 0, which leaves the "All" chip and the
  // status chosen at the moment.
  const counts = useWatch(usedDeviceCountsProvider).data ?? new Map();
  const total = sumOf([...counts.values()], (count) => count);
  // The first entry has no status, and `undefined` is also what the filter holds when no status is
  // chosen. Its count is the sum of the others: 3 devices in one status and 2 in another give 5.
  const tabs = [
    { status: undefined, label: t(all), count: total },
    ...usedDeviceStatuses.all.map((status) => ({
      status,
      label: t(usedDeviceStatuses.labels[status]),
      count: counts.get(status) ?? 0,
    })),
  ];
  // A status with no devices is hidden unless it is the chosen one. If the last device of the
  // chosen status moves on, its chip stays with 0, so the member still sees why the list is empty.
  // Pressing the chosen chip sets the same status again; the way back is "All".
  return (
    <ChipGroup scrolls testId="used-devices-tabs">
      {tabs
        .filter(({ status, count }) => count > 0 || !status || status === filter.status)
        .map(({ status, label, count }) => (
          <Chip
            key={label}
            label={`${label} ${format.quantity(count)}`}
            selected={filter.status === status}
            onToggle={() => change({ status })}
            testId={`used-devices-tab-${status ?? 'all'}`}
          />
        ))}
    </ChipGroup>
  );
}
