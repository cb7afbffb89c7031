/*
 * Draws the controls that narrow the payments list. The period lives apart from the rest: it is
 * watched in, and written to, a provider in the container, whereas branch, methods, types and
 * members are read from the list's `filter` and go back through its `change`, with just the key
 * that was altered. The choices for methods and members come from one watched provider and those
 * for branches from another, while the payment types are a fixed set of codes.
 */
import { paymentTypes } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { all, allFeminine } from '#core/l10n/messages.ts';
import { branch } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { ListInUse } from '#core/shop/use-filtered-list.ts';
import { workableBranchesProvider } from '#core/shop/workable-branches.ts';
import { FilterMenu, FiltersMenu } from '#core/ui/chips/filter-menu.tsx';
import { codeOptions, namedOptions } from '#core/ui/fields/option.ts';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import { PaymentMethodFilter } from '../../components/payment-method-filter.tsx';
import type { PaymentListItem } from '../../data/list-payments.ts';
import {
  listedMethodsAndMembersProvider,
  type PaymentFilter,
  paymentsPeriodProvider,
} from '../../data/payments-of-days.ts';
import { method as methodLabel, type as typeLabel } from '../../texts.ts';
import { member } from './texts.ts';

/**
 * The list is owned by the screen, so these controls keep no state of their own and show whatever
 * filter the list has at that moment.
 */
interface PaymentFiltersProps {
  list: ListInUse<PaymentFilter, PaymentListItem>;
}

/** The filters above the payments. A filter with fewer than two choices is hidden. */
export function PaymentFilters({ list: { filter, change } }: PaymentFiltersProps) {
  const t = useText();
  const container = useContainer();
  // Watching makes the picker follow a period that is set elsewhere, as `showPayments` does for a
  // visit. The handler below ignores an empty choice, so the provider keeps its former period.
  const period = useWatch(paymentsPeriodProvider);
  // Both lists are empty until the data is there, so the member filter is absent at first and the
  // method filter starts with nothing listed.
  const { methods, members } = useWatch(listedMethodsAndMembersProvider).data ?? { methods: [], members: [] };
  const branches = useWatch(workableBranchesProvider).data ?? [];
  return (
    <>
      <PeriodPicker
        value={period}
        onChange={(chosen) => chosen && container.set(paymentsPeriodProvider, chosen)}
        presets={['today', 'last7', 'last30', 'last90']}
        testId="payments-filter-period"
      />
      {branches.length > 1 && (
        <FilterMenu
          noneLabel={t(allFeminine)}
          label={t(branch)}
          options={namedOptions(branches)}
          value={filter.branchId}
          onChange={(branchId) => change({ branchId })}
          testId="payments-filter-branch"
        />
      )}
      <PaymentMethodFilter
        label={t(methodLabel)}
        listed={methods}
        selected={filter.methods}
        onChange={(chosen) => change({ methods: chosen })}
        testId="payments-filter-method"
      />
      <FiltersMenu
        noneLabel={t(all)}
        label={t(typeLabel)}
        options={codeOptions(t, paymentTypes)}
        selected={filter.types}
        onChange={(types) => change({ types })}
        testId="payments-filter-type"
      />
      {members.length > 1 && (
        <FiltersMenu
          noneLabel={t(all)}
          label={t(member)}
          options={namedOptions(members)}
          selected={filter.receivedBy}
          onChange={(receivedBy) => change({ receivedBy })}
          testId="payments-filter-user"
        />
      )}
    </>
  );
}
