/*
 * Voids an expense after asking for a reason, then closes the dialog that contains the button.
 * `askAndVoid` asks, writes and reports whether the void went through, while `useAction` runs it,
 * supplies the busy state and has the message for a failure.
 */
import { mdiCancel } from '@mdi/js';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { askReason } from '#core/ui/modal/ask-reason.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { voidLock } from '../../data/expenses/expense-locks.ts';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { voidExpense } from '../../data/expenses/record-expense.ts';
import { keepExpense, notSaved, voidExpenseOf, voidTheExpense } from './texts.ts';

/** Voids the expense and closes its dialog. Hidden if the expense cannot be voided any more. */
export function VoidButton({ expense }: { expense: Expense }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const close = useClose();

  // Resolves to false if the user backs out or the decision is not carried out. The dialog then
  // stays open.
  async function askAndVoid(): Promise<boolean> {
    const reason = await askReason(container, {
      of: `void-expense ${expense.id}`,
      title: t(voidExpenseOf, { amount: format.money(expense.amount) }),
      confirmLabel: t(voidTheExpense),
      cancelLabel: t(keepExpense),
      danger: true,
      required: true,
      maxLength: textLimits.briefReason,
      testIds: { field: 'expense-void-reason', primary: 'expense-void-confirm' },
    });
    // Compared with undefined, so that only backing out of the question ends here, not any falsy
    // answer.
    if (reason === undefined) return false;
    const { id, amount } = expense;
    // The amount named in the question travels along as `seen`, so `voidExpense` receives the
    // figure on which the user decided.
    const voided = await decidedOn(container, { amount }, (seen) =>
      container.read(syncWriterProvider).transaction(voidExpense, { id, reason, seen }),
    );
    // Only an exact `false` means that nothing was voided. A transaction that returns no value
    // still counts as done.
    return voided !== false;
  }

  const voiding = useAction(askAndVoid, (isVoided) => isVoided && close(), { failed: notSaved });
  // This check has to stay below the hooks. React needs the same hooks on each render, and the
  // lock can change while the button is mounted.
  if (voidLock(expense)) return null;
  return (
    <IntentButton
      label={t(voidTheExpense)}
      icon={mdiCancel}
      intent="danger"
      variant="outline"
      loading={voiding.busy}
      onPress={voiding.run}
      testId="expense-void"
    />
  );
}
