/*
 * Shows one form dialog for three uses: recording an expense, recording a cash-out and correcting
 * a stored expense. `useForm` holds the typed values and checks the note and the amount. Saving
 * then hands the sync writer either the changed fields of the stored expense or a complete new
 * one, in a single transaction. A receipt photo can be added only while recording. The selected
 * method, together with the state of the register, decides which notes about the drawer appear.
 */
import {
  type ExpenseCategory,
  expenseCategories,
  type PaymentMethod,
  paymentMethods,
} from '#core/codes/payments.ts';
import { textLimits } from '#core/data/text-limits.ts';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { useText } from '#core/l10n/language.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { manualPaymentMethods, paymentSettingsProvider } from '#features/payments/data/index.ts';
import { PaymentMethodField } from '#features/payments/index.ts';
import { ClosedRegister } from '../../components/closed-register.tsx';
import { type Expense, expenseProvider } from '../../data/expenses/list-expenses.ts';
import { changeExpense, recordExpense } from '../../data/expenses/record-expense.ts';
import { isRegisterClosedProvider } from '../../data/sessions/is-register-closed.ts';
import { cashOut, expenseTitles, newExpense } from '../../texts.ts';
import { ReceiptField } from './receipt-field.tsx';
import { sealReceipt } from './seal-receipt.ts';
import * as texts from './texts.ts';
import { VoidButton } from './void-button.tsx';

interface ExpenseEditorProps {
  expense?: Expense;
  isCashOut?: boolean;
}

/**
 * The values while they are being edited. The amount stays in its typed form and becomes a number
 * only on saving. The photo starts out undefined for a stored expense too, where its field is not
 * shown.
 */
interface Typed {
  readonly category: ExpenseCategory;
  readonly note: string;
  readonly amount: TypedNumber;
  readonly method: PaymentMethod;
  readonly photo: PickedFile | undefined;
}

/** Expenses for used devices are made by the purchase itself, so that category is not offered. */
const categories = expenseCategories.all.filter((category) => category !== 'used_device_purchase');

/**
 * Watches the stored expense, so the editor receives later changes to it. Until the query has
 * data, the expense passed at opening stands in, so the form never starts without its values.
 */
export function StoredExpenseEditor({ opened }: { opened: Expense }) {
  return <ExpenseEditor expense={useWatch(expenseProvider(opened.id)).data ?? opened} />;
}

/**
 * With an `expense` the form corrects it, otherwise it records a new one. A cash-out does not show
 * the method field, so its method stays at the initial `cash`.
 */
export function ExpenseEditor({ expense, isCashOut = false }: ExpenseEditorProps) {
  const t = useText();
  const container = useContainer();
  const currency = useWatch(shopCurrencyProvider);
  const zone = useWatch(shopZoneProvider);
  const methods = manualPaymentMethods(useWatch(paymentSettingsProvider));
  // Only an exact `false` counts as open. While the state is still undefined, a new expense is not
  // said to leave the drawer.
  const isRegisterOpen = useWatch(isRegisterClosedProvider) === false;

  // The `of` key keeps the three uses apart: an expense with the id 42 gives `expense 42`, a
  // cash-out gives `expense cash-out` and any other new one gives `expense new`. A stored method
  // for which `read` yields nothing starts as `cash`.
  const form = useForm<Typed>(
    {
      category: expense?.category ?? 'other',
      note: expense?.note ?? '',
      amount: expense?.amount,
      method: paymentMethods.read(expense?.method) ?? 'cash',
      photo: undefined,
    },
    {
      of: `expense ${expense?.id ?? (isCashOut ? 'cash-out' : 'new')}`,
      // A missing note gets its own message instead of the one from `missing`. The amount is
      // tested for being wrong only if it is not missing, so one message at most is shown for it.
      check: ({ note, amount }) => ({
        note: missing(note) && texts.sayWhatFor,
        amount: missing(amount) ?? wrongAmount(amount),
      }),
      // The photo is taken out of the changes, because a correction does not touch the receipt.
      async save({ photo, ...typed }, { id, changes: { photo: _, amount, ...changes } }) {
        const writer = container.read(syncWriterProvider);
        if (expense) {
          // The amount is added only if it was changed, since `Number(undefined)` would put NaN
          // into the correction. If just the note was changed, `corrected` holds the note and
          // nothing else.
          const corrected = { ...changes, ...(amount !== undefined && { amount: Number(amount) }) };
          return writer.transaction(changeExpense, expense.id, corrected, zone);
        }
        // Sealing comes before the transaction because the new expense carries its result. If it
        // fails, `sealReceipt` reports that itself and gives undefined, so the expense is still
        // recorded, without a receipt.
        const receipt = photo && (await sealReceipt(container, photo));
        const spent = { ...typed, id, amount: Number(typed.amount), currency, receipt };
        return writer.transaction(recordExpense, spent);
      },
      failed: texts.notSaved,
      done: useClose(),
    },
  );

  // Cash that was paid while the register was closed stays out of it, whatever is corrected later.
  const isInDrawer = expense?.method === 'cash' ? expense.cashSessionId !== null : isRegisterOpen;
  // Combines the method selected now with where the stored money was. An expense stored as cash
  // with a null `cashSessionId` gives false even while the register is open. One stored with
  // another method and switched to cash depends on whether the register is open now.
  const leavesDrawer = form.values.method === 'cash' && isInDrawer;
  return (
    <FormDialog
      title={t(expense ? texts.editExpense : isCashOut ? cashOut : newExpense)}
      form={form}
      actions={expense && <VoidButton expense={expense} />}
      testIds={{ save: 'expense-save', cancel: 'expense-cancel', message: 'expense-error' }}
    >
      {isCashOut && leavesDrawer && <Note size="m">{t(texts.leavesDrawer)}</Note>}
      <FieldGroup label={t(expenseTitles.category)} required>
        {categories.map((category) => (
          <Chip
            key={category}
            label={t(expenseCategories.labels[category])}
            selected={category === form.values.category}
            onToggle={() => form.change({ category })}
            testId={`expense-category-${category}`}
          />
        ))}
      </FieldGroup>
      <TextField
        {...form.field('note')}
        label={t(expenseTitles.label)}
        required
        maxLength={textLimits.note}
        testId="expense-label"
      />
      <AmountField
        {...form.field('amount')}
        label={t(expenseTitles.amount)}
        required
        testId="expense-amount"
      />
      {!isCashOut && <PaymentMethodField {...form.field('method')} methods={methods} />}
      {!isCashOut && leavesDrawer && <Note>{t(texts.cashLeavesDrawer)}</Note>}
      {!expense && form.values.method === 'cash' && <ClosedRegister />}
      {!expense && <ReceiptField {...form.field('photo')} />}
    </FormDialog>
  );
}
