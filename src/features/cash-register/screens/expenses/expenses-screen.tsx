/*
 * Shows the expenses page, or a notice to members who lack the rights for it. `useFilteredList`
 * supplies the rows, the filter and the totals, which the filters, the tiles, the table and the
 * cards share. Creating an expense and opening one both go through `openExpenseEditor`, which
 * picks the form or the locked view.
 */
import { mdiPlus, mdiReceiptTextOutline } from '@mdi/js';
import { mayAny } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { fetchedRightsProvider, lacksAnyExpensesProvider } from '#core/sync/arriving.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { expenseExport } from '../../data/expenses/expense-export.ts';
import { expensesOfDays } from '../../data/expenses/expenses-of-days.ts';
import { seesExpenses } from '../../data/expenses/sees-expenses.ts';
import { askForAccess, expenses, newExpense, noAccess } from '../../texts.ts';
import { openExpenseEditor } from '../expense-editor/open-expense-editor.tsx';
import { ExpenseCard } from './expense-card.tsx';
import { expenseColumns } from './expense-columns.tsx';
import { ExpenseFilters } from './expense-filters.tsx';
import { ExpenseTotalsRow } from './expense-totals-row.tsx';
import * as texts from './texts.ts';

/** The shop's expenses with their receipts. */
export function ExpensesScreen() {
  const t = useText();
  // One of the rights in `seesExpenses` is enough. The list sits in a component of its own, so its
  // hooks run only for members who may see it.
  if (mayAny(useWatch(currentPermissionsProvider), seesExpenses)) return <Expenses />;
  return (
    <Page title={t(expenses)}>
      <AccessDeniedView title={t(noAccess)} message={t(askForAccess)} testId="expenses-forbidden" />
    </Page>
  );
}

// Names the data the screen depends on, in the same form as `ClosedRegister.reads`, which
// `openExpenseEditor` waits for before it shows a dialog.
ExpensesScreen.reads = () => [fetchedRightsProvider, expensesOfDays.rows, expensesOfDays.totals];

function Expenses() {
  const t = useText();
  const container = useContainer();
  const list = useFilteredList(expensesOfDays);
  // Seeing and managing are separate. Without this right the page has no button for a new expense
  // and its rows do not open, but the list can still be read and filtered.
  const mayManage = useWatch(currentPermissionsProvider).has('expenses.manage');
  const { totals } = list;
  const create = {
    label: t(newExpense),
    icon: mdiPlus,
    // Called without an expense, so the editor opens empty.
    onPress: () => openExpenseEditor(container),
    testId: 'expense-new',
  };
  // The totals row is left out while there are no totals or no category has any. `OnceComplete`
  // stands around it because a sum over expenses that are still arriving would be incomplete.
  return (
    <ListPage
      name="expenses"
      list={list}
      title={t(expenses)}
      primary={mayManage ? create : undefined}
      filters={<ExpenseFilters list={list} />}
      totals={
        totals &&
        totals.byCategory.length > 0 && (
          <OnceComplete lacks={lacksAnyExpensesProvider} compact>
            <ExpenseTotalsRow totals={totals} />
          </OnceComplete>
        )
      }
      columns={expenseColumns}
      exported={expenseExport}
      card={(expense) => <ExpenseCard expense={expense} />}
      onOpen={mayManage ? (expense) => void openExpenseEditor(container, { expense }) : undefined}
      empty={{ icon: mdiReceiptTextOutline, title: t(texts.noExpense), message: t(texts.whatToRecord) }}
      loadFailed={t(texts.notLoaded)}
    />
  );
}
