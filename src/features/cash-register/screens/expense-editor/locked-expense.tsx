/*
 * Shows an expense that can no longer be edited: a warning that gives the reason, then its details
 * as translated and formatted rows. Voiding has a lock of its own, which `VoidButton` checks, so
 * an expense that is locked for editing may still offer that action.
 */
import { expenseCategories, paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { close } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { reason } from '#core/l10n/words.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import type { ExpenseLock } from '../../data/expenses/expense-locks.ts';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { lockTexts } from '../../data/expenses/texts.ts';
import { expenseTitles } from '../../texts.ts';
import { editExpense } from './texts.ts';
import { VoidButton } from './void-button.tsx';

/**
 * Both props are fixed when the dialog opens. Nothing is watched here, so unlike
 * `StoredExpenseEditor` it does not follow later changes to the expense.
 */
export function LockedExpense({ expense, lock }: { expense: Expense; lock: ExpenseLock }) {
  const t = useText();
  const format = useFormats();
  // `note` and `userName` hand an empty value on to their rows, whereas an empty `voidReason`
  // removes its row altogether. Text typed by people is wrapped in `bdi`, so that a Latin name
  // inside an Arabic dialog, or the reverse, does not disturb the order of the text around it.
  const { category, note, amount, method, spentAt, userName, voidReason } = expense;
  return (
    <ModalScaffold
      title={t(editExpense)}
      onlyText
      cancelLabel={t(close)}
      actions={<VoidButton expense={expense} />}
      testIds={{ cancel: 'expense-cancel' }}
    >
      <Stack gap={4}>
        <Banner tone="warning" message={t(lockTexts[lock])} testId="expense-locked" />
        <div>
          <LabelValueRow label={t(expenseTitles.label)} value={note && <bdi>{note}</bdi>} />
          <LabelValueRow label={t(expenseTitles.amount)} value={<MoneyText amount={amount} />} />
          <LabelValueRow label={t(expenseTitles.category)} value={t(expenseCategories.labels[category])} />
          <LabelValueRow label={t(expenseTitles.method)} value={nameOfCode(t, paymentMethods, method)} />
          <LabelValueRow label={t(expenseTitles.date)} value={isolate(format.dateTime(spentAt))} />
          <LabelValueRow label={t(expenseTitles.user)} value={userName && <bdi>{userName}</bdi>} />
          {voidReason && <LabelValueRow label={t(reason)} value={<bdi>{voidReason}</bdi>} />}
        </div>
      </Stack>
    </ModalScaffold>
  );
}
