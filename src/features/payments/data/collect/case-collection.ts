import type { PaymentMethod, PaymentType } from '#core/codes/payments.ts';
import { text } from '#core/l10n/text.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { missing, tooLong, wrongAmount } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { CaseBalance } from '../case-balance.ts';
import { chequeWithoutNumber } from '../cheque-number.ts';
import type { PaymentSettings } from '../payment-settings.ts';
import { stampDutyFor } from '../stamp-duty.ts';

/** What is typed when a customer pays for a repair. The type is chosen for whoever leaves it. */
export interface CaseCollection {
  readonly amount: TypedNumber;
  readonly method: PaymentMethod | undefined;
  readonly type: PaymentType | undefined;
  readonly reference: string;
  readonly note: string;
  /** How much more than they owe the customer agreed to leave with the shop. */
  readonly agreedOverpayment: number;
}

/** What it is typed against. */
export interface CollectionTerms {
  readonly repair: CaseBalance;
  /** What the customer has left with the shop. */
  readonly credit: number;
  readonly settings: PaymentSettings;
}

const creditTooLow = text(
  "Le montant est limité à l'avoir disponible du client.",
  "The amount is capped by the customer's available credit.",
  'المبلغ محدود بالرصيد الدائن المتاح للزبون.',
);
const overpaymentNotConfirmed = text(
  'Cochez la case pour confirmer le trop-perçu, ou baissez le montant.',
  'Tick the box to confirm the overpayment, or lower the amount.',
  'حدّد الخانة لتأكيد المبلغ الزائد، أو خفّض المبلغ.',
);

/** How the customer can pay. */
export function methodsToCollect(terms: CollectionTerms): PaymentMethod[] {
  return terms.settings.methods.filter(
    (method) => method !== 'customer_credit' || spendableCredit(terms) > 0,
  );
}

/** A repair that is over takes no more of the credit than it still costs. */
function spendableCredit({ repair, credit }: CollectionTerms): number {
  return repair.isClosed ? Math.min(credit, Math.max(0, repair.balance)) : credit;
}

/** What follows from what was typed so far. */
export function completeCollection(typed: CaseCollection, terms: CollectionTerms) {
  const { repair, settings } = terms;
  const amount = numberIn(typed.amount) ?? 0;
  const owed = Math.max(0, repair.balance);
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
    // A deposit comes before the price, and what a closed repair does not need is the customer's credit by itself.
    overpayment: repair.isClosed || repair.beforeAgreement ? 0 : Math.max(0, amount - owed),
  };
}

function usualType({ beforeAgreement, balance }: CaseBalance, amount: number): PaymentType {
  if (beforeAgreement) return 'deposit';
  return balance < 1 || amount < balance ? 'partial' : 'final';
}

export function checkCollection(typed: CaseCollection, terms: CollectionTerms): Problems<CaseCollection> {
  const { amount, method, overpayment, spendableCredit } = completeCollection(typed, terms);
  const isBeyondCredit = method === 'customer_credit' && amount > spendableCredit;
  return {
    amount: missing(typed.amount) ?? wrongAmount(typed.amount) ?? (isBeyondCredit ? creditTooLow : undefined),
    method: method === undefined || undefined,
    reference: chequeWithoutNumber(method, typed.reference) ?? tooLong(typed.reference, 128),
    note: tooLong(typed.note, 1000),
    agreedOverpayment: overpayment > typed.agreedOverpayment ? overpaymentNotConfirmed : undefined,
  };
}
