/*
 * Offers the filters above the sales list. The period lives in `salesPeriodProvider` and is
 * written to the container, while standing, seller and payment methods belong to the list's own
 * filter and go through `change`, which gets just the key that was altered. The choices for
 * sellers and methods come from a provider of their own.
 */
import { useText } from '#core/l10n/language.ts';
import { all, allFeminine } from '#core/l10n/messages.ts';
import { status } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { FilterMenu } from '#core/ui/chips/filter-menu.tsx';
import { codeOptions, namedOptions } from '#core/ui/fields/option.ts';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import { PaymentMethodFilter } from '#features/payments/index.ts';
import type { SaleSummary } from '../../data/history/sale-summary.ts';
import {
  listedSellersAndMethodsProvider,
  type SaleFilter,
  saleStandings,
  salesPeriodProvider,
} from '../../data/history/sales-of-days.ts';
import { seller } from '../../texts.ts';
import { method } from './texts.ts';

interface SaleFiltersProps {
  list: ListInUse<SaleFilter, SaleSummary>;
}

export function SaleFilters({ list: { filter, change } }: SaleFiltersProps) {
  const t = useText();
  const container = useContainer();
  // Watched rather than read once, so the picker follows when the period is set elsewhere.
  const period = useWatch(salesPeriodProvider);
  // Until the data is there, both lists are empty and the filters still render.
  const { sellers = [], methods = [] } = useWatch(listedSellersAndMethodsProvider).data ?? {};
  // With a single seller there is nothing to choose, so that menu is left out, unless a seller is
  // already set: then it stays, or the filter could not be cleared here. An empty choice in the
  // period picker is ignored and keeps the current period.
  return (
    <>
      <PeriodPicker
        value={period}
        onChange={(chosen) => chosen && container.set(salesPeriodProvider, chosen)}
        presets={['today', 'last7', 'last30', 'thisMonth']}
        testId="history-period"
      />
      <FilterMenu
        noneLabel={t(allFeminine)}
        label={t(status)}
        options={codeOptions(t, saleStandings)}
        value={filter.standing}
        onChange={(standing) => change({ standing })}
        testId="history-status"
      />
      {(sellers.length > 1 || filter.soldBy) && (
        <FilterMenu
          noneLabel={t(all)}
          label={t(seller)}
          options={namedOptions(sellers)}
          value={filter.soldBy}
          onChange={(soldBy) => change({ soldBy })}
          testId="history-seller"
        />
      )}
      <PaymentMethodFilter
        label={t(method)}
        listed={methods}
        selected={filter.methods}
        onChange={(chosen) => change({ methods: chosen })}
        testId="history-method"
      />
    </>
  );
}
