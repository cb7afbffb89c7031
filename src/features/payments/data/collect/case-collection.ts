import type { PaymentMethod, PaymentType } from '#core/codes/payments.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { text } from '#core/l10n/text.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { missing, tooLong, wrongAmount } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { CaseBalance } from '../case-balance.ts';
import { chequeWithoutNumber } from '../cheque-number.ts';
import type { PaymentSettings } from '../payment-settings.ts';
import { stampDutyFor } from '../stamp-duty.ts';
import { usuallyPaid } from './agreed-bill.ts';

/** The form for a payment. Without a chosen type, the usual one is taken. */
export interface CaseCollection {
  readonly amount: TypedNumber;
  readonly method: PaymentMethod | undefined;
  readonly type: PaymentType | undefined;
  readonly reference: string;
  readonly note: string;
  /** The overpayment to which the customer has agreed. It becomes their credit. */
  readonly agreedOverpayment: number;
}

/** What the form is checked against. */
export interface CollectionTerms {
  readonly repair: CaseBalance;
  /** The customer's credit with the shop. */
  readonly credit: number;
  readonly settings: PaymentSettings;
}

const creditTooLow = text(
  "Le montant est limité à l'avoir disponible du client.",
  "The amount is capped by the customer's available credit.",
  'المبلغ محدود بالرصيد الدائن المتاح للزبون.',
);
const creditBeyondDebt = text(
  "L'avoir ne paie que ce qui reste dû pour cette réparation.",
  'Credit pays only what is still owed for this repair.',
  'رصيد الزبون يدفع فقط ما تبقى من ثمن هذا الإصلاح.',
);
const overpaymentNotConfirmed = text(
  'Cochez la case pour confirmer le trop-perçu, ou baissez le montant.',
  'Tick the box to confirm the overpayment, or lower the amount.',
  'حدّد الخانة لتأكيد المبلغ الزائد، أو خفّض المبلغ.',
);

/** The methods by which the customer can pay this repair. */
export function methodsToCollect(terms: CollectionTerms): PaymentMethod[] {
  return terms.settings.methods.filter(
    (method) => method !== 'customer_credit' || spendableCredit(terms) > 0,
  );
}

/** A closed repair can use credit only for what is still owed. */
function spendableCredit({ repair, credit }: CollectionTerms): number {
  return repair.isClosed ? Math.min(credit, payable(repair)) : credit;
}

/** All that the customer can pay for the repair, including what was written off. */
function payable({ balance, stillPayable }: CaseBalance): number {
  return Math.max(0, balance) + stillPayable;
}

/** Completes a typed payment: its usual type, its stamp duty, and whether it is too much. */
export function completeCollection(typed: CaseCollection, terms: CollectionTerms) {
  const { repair, settings } = terms;
  const amount = numberIn(typed.amount) ?? 0;
  const methods = methodsToCollect(terms);
  const method = methods.find((offered) => offered === typed.method);
  const type = typed.type ?? usualType(repair, amount);
  return {
    amount,
    methods,
    method,
    type,
    spendableCredit: spendableCredit(terms),
    stampDuty: method ? stampDutyFor({ amount, method, type }, settings.stampDuty) : 0,
    // Only where the price is known and the repair is open. A deposit cannot be too much yet, and what a closed
    // repair does not need becomes credit by itself.
    overpayment: repair.isClosed || repair.beforeAgreement ? 0 : Math.max(0, amount - payable(repair)),
  };
}

function usualType(repair: CaseBalance, amount: number): PaymentType {
  if (repair.beforeAgreement) return 'deposit';
  const owed = usuallyPaid(repair);
  return owed < 1 || amount < owed ? 'partial' : 'final';
}

export function checkCollection(typed: CaseCollection, terms: CollectionTerms): Problems<CaseCollection> {
  const { amount, method, overpayment, spendableCredit } = completeCollection(typed, terms);
  const isBeyondCredit = method === 'customer_credit' && amount > spendableCredit;
  const beyondCredit = amount > terms.credit ? creditTooLow : creditBeyondDebt;
  return {
    amount: missing(typed.amount) ?? wrongAmount(typed.amount) ?? (isBeyondCredit ? beyondCredit : undefined),
    method: method === undefined || undefined,
    reference:
      chequeWithoutNumber(method, typed.reference) ?? tooLong(typed.reference, textLimits.payment.reference),
    note: tooLong(typed.note, textLimits.payment.note),
    agreedOverpayment: overpayment > typed.agreedOverpayment ? overpaymentNotConfirmed : undefined,
  };
}
