/*
 * Offers the filters above the list of expenses: period, category and whether voided ones are
 * shown. The period lives in `expensesPeriodProvider`, which the totals row reads too. The other
 * two belong to the filter of the list and are changed through its `change`.
 */
import { expenseCategories } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { allFeminine } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import { type ExpenseFilter, expensesPeriodProvider } from '../../data/expenses/expenses-of-days.ts';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { expenseTitles } from '../../texts.ts';
import { showVoided } from './texts.ts';

/**
 * The list comes from the screen, so the filters act on the same one that is displayed.
 */
interface ExpenseFiltersProps {
  list: ListInUse<ExpenseFilter, Expense>;
}

export function ExpenseFilters({ list: { filter, change } }: ExpenseFiltersProps) {
  const t = useText();
  const container = useContainer();
  // The picker can report an empty period, which is ignored, so the provider keeps the last one
  // chosen. `change` gets only the field that was touched, and the chip for voided expenses passes
  // the opposite of the current value.
  return (
    <>
      <PeriodPicker
        value={useWatch(expensesPeriodProvider)}
        onChange={(period) => period && container.set(expensesPeriodProvider, period)}
        presets={['thisMonth', 'today', 'last7', 'last30', 'last90']}
        testId="expenses-period"
      />
      <FilterMenu
        label={t(expenseTitles.category)}
        noneLabel={t(allFeminine)}
        options={codeOptions(t, expenseCategories)}
        value={filter.category}
        onChange={(category) => change({ category })}
        testId="expenses-filter-category"
      />
      <Chip
        label={t(showVoided)}
        selected={filter.showsVoided}
        onToggle={() => change({ showsVoided: !filter.showsVoided })}
        testId="expenses-show-voided"
      />
    </>
  );
}
