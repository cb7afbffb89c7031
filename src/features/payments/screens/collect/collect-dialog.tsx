/*
 * Lets a member enter a payment for one repair and shows what it will do before it is saved.
 * `useCollectForm` holds the state: `form` has what was typed, `terms` the repair and credit it is
 * measured against, and `collection` the payment that results. Fields write to the form, and the
 * button, the summary and the overpayment question are drawn from the result.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { CashDrawer } from '#features/cash-register/index.ts';
import { PaymentAmountField } from '../../components/payment-amount-field.tsx';
import { PaymentMethodField } from '../../components/payment-method-field.tsx';
import { PaymentReferenceField } from '../../components/payment-reference-field.tsx';
import type { CaseBalance } from '../../data/case-balance.ts';
import { type AgreedBill, usuallyPaid } from '../../data/collect/agreed-bill.ts';
import { collect, note } from '../../texts.ts';
import { AgreeToOverpayment } from './agree-to-overpayment.tsx';
import { CollectSummary } from './collect-summary.tsx';
import { PaymentTypeField } from './payment-type-field.tsx';
import { QuickAmountChips } from './quick-amount-chips.tsx';
import { collectAmount, collectOn } from './texts.ts';
import { useCollectForm } from './use-collect-form.ts';

interface CollectDialogProps {
  /** The repair when the dialog was opened. Later changes show by themselves. */
  opened: CaseBalance;
  /**
   * When undefined, the dialog is opened without a bill agreed beforehand.
   */
  agreed: AgreedBill | undefined;
}

/** Takes a payment for one repair. */
export function CollectDialog({ opened, agreed }: CollectDialogProps) {
  const t = useText();
  const format = useFormats();
  // `opened` only goes into this hook. Everything below takes the repair from `terms`, because
  // figures from `opened` would stay as they were when the dialog was opened.
  const { form, terms, collection } = useCollectForm(opened, agreed);
  const { repair, credit } = terms;
  // `method` and `type` are the values in effect, which can differ from `form.values`: an
  // undefined type in the form means that it is chosen automatically, and the field is still given
  // the type that results.
  const { amount, stampDuty, method, methods, type, overpayment } = collection;
  // The button names what the customer hands over, duty included: 150,000 centimes with a duty of
  // 1,500 read as 151,500. At an amount of 0 it falls back to the plain label. The overpayment
  // question appears only above 0, and its tick is lost when the overpayment grows: agreed at 500,
  // it holds for 300 but not for 800.
  return (
    <FormDialog
      title={t(collectOn, { reference: isolate(repair.reference) })}
      form={form}
      saveLabel={amount > 0 ? t(collectAmount, { amount: format.money(amount + stampDuty) }) : t(collect)}
      saveIntent="positive"
      testIds={{ save: 'payment-submit', cancel: 'payment-cancel', message: 'payment-error' }}
    >
      <Stack gap={2}>
        <PaymentAmountField {...form.field('amount')} prominent autoFocus testId="payment-amount" />
        <QuickAmountChips
          balance={usuallyPaid(repair)}
          value={form.values.amount}
          onChange={(amount) => form.change({ amount })}
        />
      </Stack>
      <PaymentMethodField
        {...form.field('method')}
        value={method}
        methods={methods}
        labelOf={(offered) =>
          offered === 'customer_credit'
            ? `${t(paymentMethods.labels[offered])} ${format.money(credit)}`
            : undefined
        }
      />
      {method === 'cash' && <CashDrawer />}
      <PaymentTypeField
        value={type}
        isAutomatic={form.values.type === undefined}
        isCredit={repair.beforeAgreement && repair.balance <= 0}
        onChange={(chosen) => form.change({ type: chosen })}
      />
      <PaymentReferenceField {...form.field('reference')} method={method} testId="payment-reference" />
      <TextField
        {...form.field('note')}
        label={t(note)}
        maxLength={textLimits.payment.note}
        testId="payment-note"
      />
      <CollectSummary repair={repair} collection={collection} />
      {overpayment > 0 && <AgreeToOverpayment form={form} overpayment={overpayment} />}
    </FormDialog>
  );
}
