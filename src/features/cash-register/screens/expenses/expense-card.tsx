/*
 * Shows one expense as a card: receipt at the start, amount at the end, and the note as its title
 * with the other facts joined below.
 */
import { expenseCategories, paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { ListCard } from '#core/ui/list/list-card.tsx';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { ExpenseAmount } from './expense-amount.tsx';
import { ExpenseReceipt } from './expense-receipt.tsx';

export function ExpenseCard({ expense }: { expense: Expense }) {
  const t = useText();
  const format = useFormats();
  const { id, note, category, method, spentAt, userName } = expense;
  const kind = t(expenseCategories.labels[category]);
  const title = note ?? kind;
  // Without a note the title is already the category, so that entry becomes false instead of
  // repeating it. With the note "Taxi", the category appears among the details.
  const details = [
    format.date(spentAt),
    title !== kind && kind,
    nameOfCode(t, paymentMethods, method),
    userName,
  ];
  return (
    <ListCard
      start={<ExpenseReceipt expense={expense} />}
      title={title}
      details={joinFacts(details)}
      end={<ExpenseAmount expense={expense} />}
      testId={`expense-card-${id}`}
    />
  );
}
