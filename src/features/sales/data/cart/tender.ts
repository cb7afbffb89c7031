import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';

/** How the sale in a cart is paid. */
export interface Tender {
  /** What comes in each way, in the order in which they were chosen. */
  readonly amounts: readonly MethodAmount[];
  /** The cash that the customer hands over, of which they get the change back. */
  readonly cashReceived: TypedNumber;
  /** What is not paid is left on the customer's account. */
  readonly onCredit: boolean;
  /** Nobody has said yet how it is paid: a first choice takes the place of cash rather than joining it. */
  readonly untouched: boolean;
}

interface MethodAmount {
  readonly method: PaymentMethod;
  readonly amount: TypedNumber;
}

/** Most people pay all of it in cash. */
export const cashTender: Tender = {
  amounts: [{ method: 'cash', amount: 0 }],
  cashReceived: undefined,
  onCredit: false,
  untouched: true,
};

export function paidBy({ amounts }: Tender): number {
  return sumOf(amounts, ({ amount }) => numberIn(amount) ?? 0);
}

export function cashOf({ amounts }: Tender): number {
  return numberIn(amounts.find(({ method }) => method === 'cash')?.amount) ?? 0;
}

export function takes({ amounts }: Tender, method: PaymentMethod): boolean {
  return amounts.some((paid) => paid.method === method);
}

/** What goes back to the customer. */
export function changeDue(tender: Tender): number {
  return Math.max(0, (numberIn(tender.cashReceived) ?? 0) - cashOf(tender));
}

/** Chooses a way to pay, or gives it up. One that joins others takes what is left of the amount `due`. */
export function toggleMethod(tender: Tender, method: PaymentMethod, due: number): Tender {
  const { amounts, untouched, cashReceived } = tender;
  if (takes(tender, method)) {
    return {
      ...tender,
      amounts: amounts.filter((paid) => paid.method !== method),
      cashReceived: method === 'cash' ? undefined : cashReceived,
      untouched: false,
    };
  }
  if (untouched) {
    return { ...tender, amounts: [{ method, amount: due }], cashReceived: undefined, untouched: false };
  }
  const left = Math.max(0, due - paidBy(tender));
  return { ...tender, amounts: [...amounts, { method, amount: left }] };
}

/** Leaves what is not paid on the customer's account: all of it where nobody has said yet how the sale is paid. */
export function withCredit(tender: Tender, onCredit: boolean): Tender {
  if (!tender.untouched || !onCredit) return { ...tender, onCredit };
  return { amounts: [], cashReceived: undefined, onCredit, untouched: false };
}

export function withMethodAmount(tender: Tender, method: PaymentMethod, amount: TypedNumber): Tender {
  const amounts = tender.amounts.map((paid) => (paid.method === method ? { method, amount } : paid));
  return { ...tender, amounts, untouched: false };
}

/** Whoever pays in one way pays all of it, whatever comes into the cart. */
export function followDue(tender: Tender, due: number): Tender {
  const [only, ...others] = tender.amounts;
  if (!only || others.length > 0 || tender.onCredit) return tender;
  return { ...tender, amounts: [{ ...only, amount: due }] };
}
