/*
 * Takes one payment from a customer and has the server book it against their debts. The debts and
 * settings are followed live, and the check, the save and the display share the same small
 * lookups, so a choice that has become stale is judged alike in each. Saving sends the amount, the
 * share of a chosen repair and the ids of the debts in view, then closes the dialog with a
 * recorded payment. It needs the server, so the button is blocked while offline.
 */
import type { PaymentMethod } from '#core/codes/payments.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { chooseAnOption } from '#core/l10n/words.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { decidedOn } from '#core/seen/decided-on.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { RadioGroup } from '#core/ui/fields/radio-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { missing, tooLong, wrongAmount } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useSuggested } from '#core/ui/form/use-suggested.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { CustomerBalance } from '../../components/customer-balance.tsx';
import { PaymentAmountField } from '../../components/payment-amount-field.tsx';
import { PaymentMethodField } from '../../components/payment-method-field.tsx';
import { PaymentReferenceField } from '../../components/payment-reference-field.tsx';
import { ServerNeededNotice } from '../../components/server-needed-notice.tsx';
import { stampDutyTotals } from '../../components/stamp-duty-totals.ts';
import { type CustomerMoney, customerMoneyProvider, owedBy } from '../../data/case-balance.ts';
import { chequeWithoutNumber } from '../../data/cheque-number.ts';
import { serverMoneyProvider } from '../../data/corrections/server-money.ts';
import { manualPaymentMethods, paymentSettingsProvider } from '../../data/payment-settings.ts';
import type { RecordedPayment } from '../../data/recorded-payment.ts';
import { stampDutyFor } from '../../data/stamp-duty.ts';
import { collect, note, paymentNotSaved } from '../../texts.ts';
import * as texts from './texts.ts';

/**
 * What the form holds while somebody types. `caseId` keeps its value under `'oldest'` too, but
 * counts only when `isForOne` holds.
 */
interface Typed {
  readonly amount: TypedNumber;
  readonly method: PaymentMethod | undefined;
  /**
   * `'one'` gives the payment a share for the repair in `caseId`; `'oldest'` sends none.
   */
  readonly allocation: 'oldest' | 'one';
  readonly caseId: string | undefined;
  readonly reference: string;
  readonly note: string;
}

interface CustomerPaymentDialogProps {
  customerId: string;
  /** The customer's debts when the dialog was opened. It follows later changes by itself. */
  opened: CustomerMoney;
}

/** Takes a payment that covers several debts of a customer, or becomes their credit. */
export function CustomerPaymentDialog({ customerId, opened }: CustomerPaymentDialogProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const isOnline = useWatch(isOnlineProvider);
  // `opened` stands in until the live figures arrive.
  const money = useWatch(customerMoneyProvider(customerId)).data ?? opened;
  const settings = useWatch(paymentSettingsProvider);
  const methods = manualPaymentMethods(settings);
  const { openCases, unpaidSales } = money;
  // A method that the settings no longer offer counts as not chosen, and the check then reports
  // it.
  const methodOf = (typed: Typed) => methods.find((offered) => offered === typed.method);
  // Undefined once the chosen repair has left the open ones, for instance because a colleague took
  // its payment. The check then asks for another choice.
  const repairOf = (typed: Typed) => openCases.find(({ caseId }) => caseId === typed.caseId);
  // The choice is hidden when no repair is open, so an earlier `'one'` is ignored then. Otherwise
  // the check would demand a repair that nobody could pick.
  const isForOne = (typed: Typed) => typed.allocation === 'one' && openCases.length > 0;
  // Gives the sum that fits the choice: the balance of the one repair, or all that the customer
  // owes. A 0 becomes undefined, like the starting amount, so `allocate` can compare the two.
  const owedFor = (typed: Typed) => (isForOne(typed) ? repairOf(typed)?.balance : owedBy(money)) || undefined;
  // Counts the payment as a final one, whatever it covers. Without a method the duty is 0. The
  // same figure is displayed and handed to `decidedOn`.
  const stampDutyOf = (typed: Typed) => {
    const [amount, method] = [numberIn(typed.amount) ?? 0, methodOf(typed)];
    return method ? stampDutyFor({ amount, method, type: 'final' }, settings.stampDuty) : 0;
  };

  // Starts with everything that was owed at opening. Without debts the amount is empty, and what
  // is typed becomes credit.
  const form = useForm<Typed, RecordedPayment>(
    {
      amount: owedBy(opened) || undefined,
      method: useSuggested(methods[0]),
      allocation: 'oldest',
      caseId: useSuggested(openCases[0]?.caseId),
      reference: '',
      note: '',
    },
    {
      of: `customer-payment ${customerId}`,
      // The amount has no upper limit, because a surplus is kept as credit. For the reference, a
      // cheque without its number is reported before a text that is too long.
      check: (typed) => ({
        amount: missing(typed.amount) ?? wrongAmount(typed.amount),
        method: methodOf(typed) === undefined || undefined,
        caseId: isForOne(typed) && !repairOf(typed) ? chooseAnOption : undefined,
        reference:
          chequeWithoutNumber(methodOf(typed), typed.reference) ??
          tooLong(typed.reference, textLimits.customerPayment.reference),
        note: tooLong(typed.note, textLimits.customerPayment.note),
      }),
      async save(typed, { id }) {
        // The check has turned away missing and wrong amounts, so there is a number to convert.
        // The `!` on the method below rests on the same check.
        const amount = Number(typed.amount);
        const repair = isForOne(typed) ? repairOf(typed) : undefined;
        // A repair takes no more than its balance: 500 paid for a repair that owes 300 gives a
        // share of 300. The full 500 is still sent as the amount of the payment.
        const share = repair && { caseId: repair.caseId, amount: Math.min(amount, repair.balance) };
        const { reference, note } = typed;
        // Names all repairs and sales in view, even if the payment is for one repair, so the
        // server knows which debts the user had before them.
        const listed = [...openCases.map(({ caseId }) => caseId), ...unpaidSales.map(({ saleId }) => saleId)];
        const payment = { customerId, amount, method: methodOf(typed)!, share, listed, reference, note };
        // The duty is the figure that the decision rests on; the debts travel separately in
        // `listed`.
        const booked = await decidedOn(container, { stamp_duty_amount: stampDutyOf(typed) }, (seen) =>
          container.read(serverMoneyProvider).takeFromCustomer({ ...payment, seen }, id),
        );
        // False is passed on. Several payments may come back, and the dialog closes with the
        // first. For an empty list the form's own id and an empty number stand in, so the result
        // still has its usual shape.
        return booked && (booked[0] ?? { id, number: '' });
      },
      failed: paymentNotSaved,
      done: useClose<RecordedPayment>(),
    },
  );
  /** Another choice brings the amount that is owed for it, unless somebody typed one. */
  function allocate(chosen: Partial<Typed>) {
    const { values } = form;
    // An amount counts as suggested while it equals what is owed for the present choice. With 800
    // owed in all and 300 on the repair, going from `'oldest'` to `'one'` turns 800 into 300, but
    // a typed 450 stays.
    const isSuggested = values.amount === owedFor(values);
    // The new choice is laid over the old values before the lookup, since `values` still holds the
    // previous one. Choice and amount change in one call.
    form.change({ ...chosen, ...(isSuggested && { amount: owedFor({ ...values, ...chosen }) }) });
  }
  const stampDuty = stampDutyOf(form.values);
  const ofSome = isForOne(form.values) ? texts.restOfOneIsCredit : texts.restIsCredit;
  // Depends on the debts and not on the typed amount, so the note tells beforehand what would
  // happen to a surplus. Without debts it says that the whole payment becomes credit.
  const surplusText = owedBy(money) > 0 ? ofSome : texts.allIsCredit;
  return (
    <FormDialog
      title={t(texts.takeCustomerPayment)}
      form={form}
      saveLabel={t(collect)}
      saveIntent="positive"
      canSave={isOnline}
      testIds={{
        save: 'customer-payment-submit',
        cancel: 'customer-payment-cancel',
        message: 'customer-payment-error',
      }}
    >
      <CustomerBalance money={money} />
      {!isOnline && <ServerNeededNotice />}
      <PaymentAmountField {...form.field('amount')} prominent autoFocus testId="customer-payment-amount" />
      <PaymentMethodField {...form.field('method')} value={methodOf(form.values)} methods={methods} />
      {methodOf(form.values) === 'cash' && <CashDrawer />}
      {openCases.length > 0 && (
        <RadioGroup
          {...form.field('allocation')}
          onChange={(allocation: Typed['allocation']) => allocate({ allocation })}
          label={t(texts.allocateTo)}
          options={[
            { value: 'oldest', label: t(texts.oldestFirst), testId: 'customer-payment-oldest' },
            { value: 'one', label: t(texts.oneRepair), testId: 'customer-payment-choose' },
          ]}
        />
      )}
      {isForOne(form.values) && (
        <RadioGroup
          {...form.field('caseId')}
          value={repairOf(form.values)?.caseId}
          onChange={(caseId) => allocate({ caseId })}
          label={t(texts.oneRepair)}
          hideLabel
          options={openCases.map(({ caseId, reference, balance }) => ({
            value: caseId,
            label: t(texts.dueOn, { reference: isolate(reference), amount: format.money(balance) }),
            testId: `customer-payment-case-${caseId}`,
          }))}
        />
      )}
      {stampDuty > 0 && (
        <Totals
          totals={stampDutyTotals(t, { amount: numberIn(form.values.amount) ?? 0, stampDuty })}
          testId="customer-payment-duty"
        />
      )}
      <Note>{t(surplusText)}</Note>
      <PaymentReferenceField
        {...form.field('reference')}
        method={methodOf(form.values)}
        maxLength={textLimits.customerPayment.reference}
        testId="customer-payment-reference"
      />
      <TextField
        {...form.field('note')}
        label={t(note)}
        maxLength={textLimits.customerPayment.note}
        testId="customer-payment-note"
      />
    </FormDialog>
  );
}
