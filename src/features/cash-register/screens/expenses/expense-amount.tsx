/*
 * Shows the amount of an expense for both the table and the cards. A voided one keeps its figure,
 * struck through behind a badge, so the two views mark it alike.
 */
import { useText } from '#core/l10n/language.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { voided } from '../../texts.ts';

/** The amount of an expense, struck out if it was voided. */
export function ExpenseAmount({ expense: { id, amount, voidedAt } }: { expense: Expense }) {
  const t = useText();
  // Null is the one value that means the expense still stands.
  if (voidedAt === null) return <MoneyText amount={amount} />;
  return (
    <span data-testid={`expense-voided-${id}`}>
      <StatusBadge tone="cancelled" label={t(voided)} size="s" />{' '}
      <s>
        <MoneyText amount={amount} />
      </s>
    </span>
  );
}
