import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { ChipGroup } from '#core/ui/chips/chip-group.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useSuggested } from '#core/ui/form/use-suggested.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { ClosedRegister } from '#features/cash-register/index.ts';
import { PaymentAmountField } from '../../components/payment-amount-field.tsx';
import { PaymentMethodField } from '../../components/payment-method-field.tsx';
import { PaymentReferenceField } from '../../components/payment-reference-field.tsx';
import { type CaseBalance, caseBalanceProvider } from '../../data/case-balance.ts';
import {
  type CaseCollection,
  checkCollection,
  completeCollection,
  methodsToCollect,
} from '../../data/collect/case-collection.ts';
import { quickAmounts } from '../../data/collect/quick-amounts.ts';
import { customerCreditProvider } from '../../data/customer-credit.ts';
import { paymentSettingsProvider } from '../../data/payment-settings.ts';
import { recordCasePayment } from '../../data/record-case-payment.ts';
import type { RecordedPayment } from '../../data/recorded-payment.ts';
import { collect, note, paymentNotSaved, type as typeLabel } from '../../texts.ts';
import { CollectSummary } from './collect-summary.tsx';
import * as texts from './texts.ts';

const typesToChoose = ['deposit', 'partial', 'final'] as const;

const nothingTyped = {
  type: undefined,
  reference: '',
  note: '',
  agreedOverpayment: 0,
};

/** Another bill than the one that is stored. The customer agrees to it by paying: it is stored with their payment. */
export interface AgreedBill {
  readonly total: number;
  store(tx: SyncTransaction): Promise<void>;
}

interface CollectDialogProps {
  /** What the repair cost when the dialog was opened; it follows what comes after. */
  opened: CaseBalance;
  agreed: AgreedBill | undefined;
}

/** Money for one repair. */
export function CollectDialog({ opened, agreed }: CollectDialogProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const stored = useWatch(caseBalanceProvider(opened.caseId)).data ?? opened;
  const repair = withGivenUp(billedAt(stored, agreed));
  const credit = useWatch(customerCreditProvider(opened.customerId)).data ?? 0;
  const settings = useWatch(paymentSettingsProvider);
  const terms = { repair, credit, settings };

  const { balance: asked } = billedAt(opened, agreed);
  const usualMethod = useSuggested(methodsToCollect(terms)[0]);
  const form = useForm<CaseCollection, RecordedPayment>(
    { ...nothingTyped, amount: asked > 0 ? asked : undefined, method: usualMethod },
    {
      check: (typed) => checkCollection(typed, terms),
      async save(typed, { id }): Promise<RecordedPayment | false> {
        const { amount, method, type, stampDuty } = completeCollection(typed, terms);
        if (!method) return false;
        const { reference, note } = typed;
        const payment = { id, caseId: repair.caseId, amount, method, type, stampDuty, reference, note };
        const number = await container.read(syncWriterProvider).transaction(async (tx) => {
          await agreed?.store(tx);
          return recordCasePayment(tx, payment);
        });
        return { id, number };
      },
      failed: paymentNotSaved,
      done: useClose<RecordedPayment>(),
    },
  );
  const collection = completeCollection(form.values, terms);
  const { method, methods, type, overpayment } = collection;

  return (
    <FormDialog
      title={t(texts.collectOn, { reference: isolate(repair.reference) })}
      form={form}
      saveLabel={t(collect)}
      saveIntent="positive"
      testIds={{ save: 'payment-submit', cancel: 'payment-cancel', message: 'payment-error' }}
    >
      <Stack gap={2}>
        <PaymentAmountField {...form.field('amount')} autoFocus testId="payment-amount" />
        <ChipGroup>
          {quickAmounts(repair.balance).map(({ amount, label }) => (
            <Chip
              key={amount}
              label={label ? t(label) : format.money(amount)}
              selected={form.values.amount === amount}
              onToggle={() => form.change({ amount })}
              testId={`payment-quick-${amount}`}
            />
          ))}
        </ChipGroup>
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
      {method === 'cash' && <ClosedRegister />}
      <FieldGroup
        label={form.values.type ? t(typeLabel) : t(texts.automaticType)}
        helper={type === 'deposit' && repair.beforeAgreement ? t(texts.depositExplained) : undefined}
      >
        {typesToChoose.map((offered) => (
          <Chip
            key={offered}
            label={t(paymentTypes.labels[offered])}
            selected={offered === type}
            onToggle={() => form.change({ type: offered })}
            testId={`payment-type-${offered}`}
          />
        ))}
      </FieldGroup>
      <PaymentReferenceField {...form.field('reference')} method={method} testId="payment-reference" />
      <TextField {...form.field('note')} label={t(note)} maxLength={1000} testId="payment-note" />
      <CollectSummary repair={repair} collection={collection} />
      {overpayment > 0 && (
        <Stack gap={2}>
          <Note size="m">{t(texts.overpaymentKept, { amount: format.money(overpayment) })}</Note>
          <Checkbox
            // Whoever agreed to an overpayment agreed to that amount.
            checked={overpayment <= form.values.agreedOverpayment}
            onChange={(agrees) => form.change({ agreedOverpayment: agrees ? overpayment : 0 })}
            error={form.error('agreedOverpayment')}
            label={t(texts.confirmOverpayment)}
            testId="payment-overpayment-confirm"
          />
        </Stack>
      )}
    </FormDialog>
  );
}

function billedAt(repair: CaseBalance, agreed: AgreedBill | undefined): CaseBalance {
  if (!agreed) return repair;
  return { ...repair, billedTotal: agreed.total, balance: agreed.total - repair.paidTotal };
}

/** Whoever comes to pay a debt that the shop had given up, after the repair was over, pays that. */
function withGivenUp(repair: CaseBalance): CaseBalance {
  const { isClosed, givenUp, paidTotal, balance } = repair;
  return isClosed ? { ...repair, paidTotal: paidTotal - givenUp, balance: balance + givenUp } : repair;
}
