/*
 * Draws the controls that narrow the list of quotes: status, soon to expire, period, author and
 * customer. Each shows its value from the `filter` of the list it is given, and hands `change` an
 * object with just its own field. Nothing is stored here, so the list stays the one place that
 * holds the choice.
 */
import { mdiAccountOutline, mdiTimerSandComplete } from '@mdi/js';
import { quoteStatuses } from '#core/codes/sales.ts';
import { useText } from '#core/l10n/language.ts';
import { all } from '#core/l10n/messages.ts';
import { customer as customerLabel } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChoiceChips } from '#core/ui/chips/filter-chips.tsx';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import { pickCustomer } from '#features/customers/index.ts';
import { type QuoteListFilter, quoteCreatorsProvider } from '../../data/list/quote-list.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import * as texts from './texts.ts';

interface QuoteFiltersProps {
  list: ListInUse<QuoteListFilter, QuoteSummary>;
}

/** The filters above the quotes. The filter by author shows once several members have written quotes. */
export function QuoteFilters({ list }: QuoteFiltersProps) {
  const t = useText();
  const { filter, change } = list;
  // Until the creators are there, they count as an empty list and the menu stays hidden. A filter
  // by author that is already set shows the menu even so, as it could not be cleared otherwise.
  const creators = useWatch(quoteCreatorsProvider).data ?? [];
  return (
    <>
      <ChoiceChips
        label={t(texts.filterByStatus)}
        labelHidden
        options={codeOptions(t, quoteStatuses)}
        value={filter.status}
        onChange={(status) => change({ status })}
        testId="quotes-status"
      />
      <Chip
        label={t(texts.expiringSoon)}
        icon={mdiTimerSandComplete}
        selected={filter.expiringSoon}
        onToggle={() => change({ expiringSoon: !filter.expiringSoon })}
        testId="quotes-expiring"
      />
      <PeriodPicker
        value={filter.period}
        onChange={(period) => change({ period })}
        presets={['today', 'last7', 'last30', 'thisMonth']}
        clearable
        testId="quotes-period"
      />
      {(creators.length > 1 || filter.createdBy) && (
        <FilterMenu
          label={t(texts.createdBy)}
          noneLabel={t(all)}
          options={creators.map(({ id, name }) => ({ value: id, label: name ?? '—' }))}
          value={filter.createdBy}
          onChange={(createdBy) => change({ createdBy })}
          testId="quotes-created-by"
        />
      )}
      <CustomerFilter list={list} />
    </>
  );
}

/**
 * One chip with two jobs: without a customer a tap opens the picker, with one it takes the filter
 * off again.
 */
function CustomerFilter({ list: { filter, change } }: QuoteFiltersProps) {
  const t = useText();
  const container = useContainer();
  const { customer } = filter;

  async function pick() {
    const picked = await pickCustomer(container);
    // The picker can end without a customer. The filter then stays as it was.
    if (picked) change({ customer: picked });
  }

  // `||` lets an empty name fall back to the general label as well. `selected` looks at the
  // customer and not at the name, so a nameless one still shows as a set filter.
  return (
    <Chip
      label={customer?.name || t(customerLabel)}
      icon={mdiAccountOutline}
      selected={customer !== undefined}
      onToggle={customer ? () => change({ customer: undefined }) : pick}
      testId={customer ? 'quotes-customer' : 'quotes-customer-pick'}
    />
  );
}
