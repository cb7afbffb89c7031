import type { Container } from '#core/providers/index.ts';
import { untilRead } from '#core/providers/until-read.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { ClosedRegister } from '../../components/closed-register.tsx';
import { editLock } from '../../data/expenses/expense-locks.ts';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { ExpenseEditor, StoredExpenseEditor } from './expense-editor.tsx';
import { LockedExpense } from './locked-expense.tsx';

interface Opening {
  /** The expense to correct. Absent for a new one. */
  readonly expense?: Expense;
  /** The money comes out of the open drawer, so the form does not ask for a method. */
  readonly isCashOut?: boolean;
}

/** Opens the form for an expense. Offer it to members with the right `expenses.manage`. */
export async function openExpenseEditor(container: Container, { expense, isCashOut = false }: Opening = {}) {
  await untilRead(container, ClosedRegister.reads());
  const now = container.read(clockProvider)();
  const lock = expense && editLock(expense, now, container.read(shopZoneProvider));
  if (!expense) return showModal(container, <ExpenseEditor isCashOut={isCashOut} />);
  return showModal(
    container,
    lock ? <LockedExpense expense={expense} lock={lock} /> : <StoredExpenseEditor opened={expense} />,
  );
}
