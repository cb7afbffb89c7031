/*
 * Lists the cash expenses of one session, live from sessionExpensesProvider, with one CashOut row
 * for each. The caller may pass an action for the section, or false to have none.
 */
import { mdiCloudUploadOutline, mdiTrayArrowUp } from '@mdi/js';
import { expenseCategories } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { type Expense, sessionExpensesProvider } from '../../../data/expenses/list-expenses.ts';
import { cashOuts, noCashOut } from './texts.ts';

interface CashOutsProps {
  sessionId: string;
  action?: PageAction | false;
}

/** The expenses that were paid out of the drawer. */
export function CashOuts({ sessionId, action }: CashOutsProps) {
  const t = useText();
  // Undefined as long as there is no data. Neither rows nor the empty message show then, so “No
  // cash out yet” appears only for a list that was read and has length 0.
  const spent = useWatch(sessionExpensesProvider(sessionId)).data;
  return (
    <Section
      title={t(cashOuts)}
      action={action}
      empty={spent?.length === 0 && t(noCashOut)}
      testId="cash-outs"
    >
      {spent?.map((expense) => (
        <CashOut key={expense.id} expense={expense} />
      ))}
    </Section>
  );
}

/**
 * A note becomes the label and moves the category to the detail; without a note the category is
 * the label. The amount is negated for display, so 500 shows as -500.
 */
function CashOut({ expense: { category, note, amount, localDirty } }: { expense: Expense }) {
  const t = useText();
  const kind = t(expenseCategories.labels[category]);
  return (
    <SectionRow
      start={<Icon path={localDirty ? mdiCloudUploadOutline : mdiTrayArrowUp} />}
      label={<bdi>{note ?? kind}</bdi>}
      detail={note && kind}
      end={<MoneyText amount={-amount} />}
    />
  );
}
