/*
 * Renders the details of a payment as rows of labels and values. `PaymentFacts` shows either the
 * counter sale or the linked repairs, depending on `saleId`, and passes the repair's balance to
 * `RepairBalance`, which words it as debt, credit or settled. `gatewayStatusOf` picks the wording
 * for an online payment's state.
 */
import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { creditAmount } from '#core/l10n/counts/customers.ts';
import { isolate, listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { otherBranch } from '#documents/texts.ts';
import type { CaseBalance } from '../../data/case-balance.ts';
import type { PaymentDetail } from '../../data/payment-detail.ts';
import {
  method as methodLabel,
  note as noteLabel,
  reference as referenceLabel,
  stampDuty,
  type as typeLabel,
} from '../../texts.ts';
import * as texts from './texts.ts';

/** The details of a payment. Empty ones are left out. */
export function PaymentFacts({ payment }: { payment: PaymentDetail }) {
  const t = useText();
  const { type, method, stampDutyAmount, gateway, reference, customerName } = payment;
  const { caseId, saleId, saleNumber, caseBalance, reason, note } = payment;
  // Members see a customer's payments in all branches, but not always what was paid.
  const named = (number: string | null) => (number ? isolate(number) : t(otherBranch));
  // A payment made for one repair carries the reference itself, so it stands in as a list of one;
  // otherwise the repairs come from its allocations.
  const paidRepairs = caseId === null ? payment.allocations : [payment];
  // The set drops repeated names: two allocations to the same repair give one entry, and several
  // repairs without a visible number give a single "other branch". If the joined list is an empty
  // text, the row says that there is no repair.
  const repairs = new Set(paidRepairs.map(({ caseReference }) => named(caseReference)));
  return (
    <div>
      <LabelValueRow label={t(typeLabel)} value={t(paymentTypes.labels[type])} />
      <LabelValueRow label={t(methodLabel)} value={method && t(paymentMethods.labels[method])} />
      {stampDutyAmount !== 0 && (
        <LabelValueRow label={t(stampDuty)} value={<MoneyText amount={stampDutyAmount} />} />
      )}
      {gateway && <LabelValueRow label={t(texts.gatewayStatus)} value={t(gatewayStatusOf(payment))} />}
      {reference && <LabelValueRow label={t(referenceLabel)} value={isolate(reference)} />}
      {saleId ? (
        <LabelValueRow label={t(texts.counterSale)} value={named(saleNumber)} />
      ) : (
        <LabelValueRow label={t(texts.linkedRepair)} value={listed([...repairs]) || t(texts.noRepair)} />
      )}
      {customerName && <LabelValueRow label={t(texts.customer)} value={<bdi>{customerName}</bdi>} />}
      {caseBalance && (
        <LabelValueRow
          label={t(texts.balanceOfRepair)}
          value={<RepairBalance repair={caseBalance} />}
          testId="payment-detail-case-balance"
        />
      )}
      {reason && <LabelValueRow label={t(texts.reason)} value={<bdi>{reason}</bdi>} />}
      {note && <LabelValueRow label={t(noteLabel)} value={<bdi>{note}</bdi>} />}
    </div>
  );
}

/**
 * A positive balance is still owed and a negative one was overpaid. With -500 the text shows a
 * credit of 500, hence the minus sign; with 0 it shows the total paid as settled.
 */
function RepairBalance({ repair: { balance, paidTotal } }: { repair: CaseBalance }) {
  const t = useText();
  const format = useFormats();
  if (balance > 0) return <MoneyText amount={balance} tone="debt" />;
  return balance < 0
    ? t(creditAmount, { amount: format.money(-balance) })
    : t(texts.settled, { amount: format.money(paidTotal) });
}

/**
 * A status other than `paid` or `failed`, a missing one included, reads as pending. The row is
 * rendered only when `gateway` is set.
 */
function gatewayStatusOf({ gatewayStatus }: PaymentDetail) {
  const { paid, failed, pending } = texts.gatewayStatuses;
  if (gatewayStatus === 'paid') return paid;
  return gatewayStatus === 'failed' ? failed : pending;
}
