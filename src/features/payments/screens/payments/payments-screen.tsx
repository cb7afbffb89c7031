/*
 * Puts together the page that lists payments. One filtered list, made from `paymentsOfDays`, feeds
 * the rows, the filters and the totals, so a change in `PaymentFilters` reaches all three through
 * the same object. Row presses and row menus are handed to `useRowActions`, and the two buttons
 * lead to the cash register and the expenses.
 */
import { mdiCashMultiple, mdiCashRegister, mdiReceiptTextOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { fetchedRightsProvider } from '#core/sync/arriving.ts';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { cashRegisterPath, expensesPath } from '#features/cash-register/index.ts';
import { paymentExport } from '../../data/payment-export.ts';
import { listedMethodsAndMembersProvider, paymentsOfDays } from '../../data/payments-of-days.ts';
import { payments, paymentsNotLoaded } from '../../texts.ts';
import { PaymentCard } from './payment-card.tsx';
import { paymentColumns } from './payment-columns.tsx';
import { PaymentFilters } from './payment-filters.tsx';
import { PaymentTotalsRow } from './payment-totals-row.tsx';
import * as texts from './texts.ts';
import { useRowActions } from './use-row-actions.ts';

/** The payments and refunds of some days. */
export function PaymentsScreen() {
  const t = useText();
  const format = useFormats();
  const navigator = useNavigator();
  const list = useFilteredList(paymentsOfDays);
  // Decides whether the cash register button is there at all: without `cash.manage`, `primary` is
  // undefined. The expenses button does not depend on it.
  const mayCount = useWatch(currentPermissionsProvider).has('cash.manage');
  // `open` answers a press on a row and `showActions` its menu, so both get the whole list item.
  const { open, showActions } = useRowActions();
  const cashRegister = {
    label: t(texts.cashRegister),
    icon: mdiCashRegister,
    onPress: () => navigator.push(cashRegisterPath),
    testId: 'payments-cash-register',
  };
  const expenses = {
    label: t(texts.expenses),
    icon: mdiReceiptTextOutline,
    onPress: () => navigator.push(expensesPath),
    testId: 'payments-expenses',
  };
  // The totals need two checks, as they may be undefined and may also count no payments. With a
  // count of 0 the row is left out, and `empty` explains the missing rows instead of a line of
  // zero tiles.
  return (
    <ListPage
      name="payments"
      list={list}
      title={t(payments)}
      primary={mayCount ? cashRegister : undefined}
      actions={[expenses]}
      searchHint={t(texts.searchHint)}
      canScan
      filters={<PaymentFilters list={list} />}
      totals={
        list.totals &&
        list.totals.count > 0 && (
          <OnceComplete compact>
            <PaymentTotalsRow totals={list.totals} />
          </OnceComplete>
        )
      }
      columns={paymentColumns}
      exported={paymentExport}
      card={(payment) => <PaymentCard payment={payment} />}
      cardHeading={(payment) => format.date(payment.receivedAt)}
      onOpen={open}
      onMenu={showActions}
      empty={{
        icon: mdiCashMultiple,
        title: t(texts.noPaymentsInPeriod),
        message: t(texts.noPaymentsDetail),
      }}
      loadFailed={t(paymentsNotLoaded)}
    />
  );
}

// Names providers that the page draws on, also by way of its parts:
// `listedMethodsAndMembersProvider` is watched in `PaymentFilters`, not in the function above.
// Keep it in step when a part starts to watch something else. The array is built on each call, not
// when the module loads.
PaymentsScreen.reads = () => [
  fetchedRightsProvider,
  paymentsOfDays.rows,
  paymentsOfDays.totals,
  listedMethodsAndMembersProvider,
];
