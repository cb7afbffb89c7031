/*
 * Shows the customers as a list that can be searched, filtered and exported, with ways to open
 * one, act on one or add one. `useFilteredList` holds the filter and the results, and the filters
 * above the list change them through the same object. The debt filter also changes what is shown:
 * columns, export and card amount switch together. The right to manage customers decides whether
 * adding is offered.
 */
import { mdiAccountMultipleOutline, mdiPlus } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { customerCountOrNone, customersWithDebt } from '#core/l10n/counts/customers.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { customerExport, debtorExport } from '../../data/customer-export.ts';
import {
  customerTagOptionsProvider,
  customerWilayaOptionsProvider,
} from '../../data/customer-filter-options.ts';
import { customerList } from '../../data/customer-list.ts';
import { customerPath, newCustomerPath } from '../../paths.ts';
import { customers, newCustomer as newCustomerLabel } from '../../texts.ts';
import { customerActions } from '../customer-actions.ts';
import { CustomerCard } from './customer-card.tsx';
import { customerColumns, debtorColumns } from './customer-columns.tsx';
import { CustomerFilters } from './customer-filters.tsx';
import * as texts from './texts.ts';

/** The list of customers. Those who came last are first. */
export function CustomersScreen() {
  const t = useText();
  const navigator = useNavigator();
  // Shared with `CustomerFilters`, so a filter changed there takes effect on the rows and totals
  // here.
  const list = useFilteredList(customerList);
  const container = useContainer();
  // Gives a function that makes the menu entries for one customer. The names passed to it below
  // are test ids, one for each action.
  const offer = useRecordActions(customerActions);
  // Undefined without the right to manage. Used both as the main action of the page and as the
  // suggestion in an empty list, so the two agree.
  const newCustomer = useNewCustomer();
  // Decides between debt and balance in three places below. They must stay in step, or the table,
  // the cards and the export would show different amounts for the same filter.
  const { withDebt } = list.filter;
  // The footer waits until the totals are there and is left out when they count nobody, as the
  // empty list has its own message.
  return (
    <ListPage
      name="customers"
      list={list}
      title={t(customers)}
      primary={newCustomer}
      searchHint={t(texts.searchHint)}
      canScan
      filters={<CustomerFilters list={list} />}
      totals={
        list.totals &&
        list.totals.count > 0 && (
          <Note testId="customers-footer">
            {joinFacts([
              t(customerCountOrNone, { count: list.totals.count }),
              t(customersWithDebt, { count: list.totals.withDebt }),
            ])}
          </Note>
        )
      }
      columns={withDebt ? debtorColumns : customerColumns}
      exported={withDebt ? debtorExport : customerExport}
      card={(customer) => (
        <CustomerCard customer={customer} amount={withDebt ? customer.debtTotal : customer.balance} />
      )}
      onOpen={({ id }) => navigator.push(customerPath(id))}
      onMenu={(customer, at) =>
        showMenu(container, {
          title: customer.name,
          at,
          actions: offer(customer, {
            open: 'customer-context-open',
            newRepair: 'customer-context-new-case',
            call: 'customer-context-call',
            whatsapp: 'customer-context-whatsapp',
            merge: 'customer-context-merge',
          }),
        })
      }
      empty={{
        icon: mdiAccountMultipleOutline,
        title: t(texts.noCustomers),
        message: t(texts.noCustomersHint),
        action: newCustomer,
      }}
      loadFailed={t(texts.loadFailed)}
    />
  );
}

// Names the providers this screen depends on. The last two aren't watched in this component but in
// `CustomerFilters`, so a provider added to the filters belongs here too.
CustomersScreen.reads = () => [
  customerList.rows,
  customerList.totals,
  customerTagOptionsProvider,
  customerWilayaOptionsProvider,
];

/**
 * Describes the button for adding a customer, or gives undefined if the member may not add one.
 */
function useNewCustomer() {
  const t = useText();
  const navigator = useNavigator();
  // The same right that `CustomerEditorScreen` asks for, so the button isn't offered to somebody
  // whom the form would turn away.
  const mayManage = useWatch(currentPermissionsProvider).has('customers.manage');
  // Stands after the hooks, which must run in the same order on each render.
  if (!mayManage) return undefined;
  return {
    label: t(newCustomerLabel),
    icon: mdiPlus,
    onPress: () => navigator.push(newCustomerPath),
    testId: 'customers-new',
  };
}
