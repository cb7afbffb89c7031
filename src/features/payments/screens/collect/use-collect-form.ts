/*
 * Builds the state behind collecting a payment on one repair. The terms are read live and serve to
 * check what is typed, to complete it on saving, and to complete it on each render for the caller
 * to show. Saving stores the agreed bill, if there is one, and the payment in one transaction,
 * then closes the dialog with the payment's id and number.
 */
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { useSuggested } from '#core/ui/form/use-suggested.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type CaseBalance, caseBalanceProvider } from '../../data/case-balance.ts';
import { type AgreedBill, billedAt } from '../../data/collect/agreed-bill.ts';
import {
  type CaseCollection,
  type CollectionTerms,
  checkCollection,
  completeCollection,
  methodsToCollect,
} from '../../data/collect/case-collection.ts';
import { customerCreditProvider } from '../../data/customer-credit.ts';
import { paymentSettingsProvider } from '../../data/payment-settings.ts';
import { recordCasePayment } from '../../data/record-case-payment.ts';
import type { RecordedPayment } from '../../data/recorded-payment.ts';
import { paymentNotSaved } from '../../texts.ts';

/** The form for a payment, the terms it is checked against, and the payment that it makes as it stands. */
export function useCollectForm(opened: CaseBalance, agreed: AgreedBill | undefined) {
  const container = useContainer();
  const terms = useTerms(opened, agreed);
  // Taken from `opened` and not from the live terms, so the amount offered at the start does not
  // move when a colleague books something. With nothing owed the field starts empty.
  const { balance } = billedAt(opened, agreed);
  const form = useForm<CaseCollection, RecordedPayment>(
    {
      amount: balance > 0 ? balance : undefined,
      method: useSuggested(methodsToCollect(terms)[0]),
      type: undefined,
      reference: '',
      note: '',
      agreedOverpayment: 0,
    },
    {
      of: `payment ${opened.caseId}`,
      check: (typed) => checkCollection(typed, terms),
      async save(typed, { id }): Promise<RecordedPayment | false> {
        // The returned `collection` comes from the same function, so what is shown and what is
        // stored are worked out alike.
        const { amount, method, type, stampDuty } = completeCollection(typed, terms);
        // Without a method nothing is written, neither the payment nor the agreed bill.
        if (!method) return false;
        const { reference, note } = typed;
        const payment = { id, caseId: opened.caseId, amount, method, type, stampDuty, reference, note };
        const number = await container.read(syncWriterProvider).transaction(async (tx) => {
          // Goes first and through the same `tx`, so the bill is in place when its payment is
          // recorded and both belong to one transaction.
          await agreed?.store(tx);
          return recordCasePayment(tx, payment);
        });
        return { id, number };
      },
      failed: paymentNotSaved,
      done: useClose<RecordedPayment>(),
    },
  );
  return { form, terms, collection: completeCollection(form.values, terms) };
}

/** Follows the repair live: its price may change, or a colleague may take a payment, while the dialog is open. */
function useTerms(opened: CaseBalance, agreed: AgreedBill | undefined): CollectionTerms {
  // `opened` stands in until the watch has data. The agreed bill is laid over either of them.
  const stored = useWatch(caseBalanceProvider(opened.caseId)).data ?? opened;
  return {
    repair: billedAt(stored, agreed),
    credit: useWatch(customerCreditProvider(opened.customerId)).data ?? 0,
    settings: useWatch(paymentSettingsProvider),
  };
}
