import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';

/** How the customer pays for the cart. */
export interface Tender {
  /** The amounts by method, in the order in which the methods were chosen. */
  readonly amounts: readonly MethodAmount[];
  /** The cash that the customer hands over. It can be more than the price; the difference is their change. */
  readonly cashReceived: TypedNumber;
  /** Whatever is not paid becomes the customer's debt. */
  readonly onCredit: boolean;
  /** Nobody has chosen a method yet, so cash is assumed. The first choice replaces it; later ones are added. */
  readonly untouched: boolean;
}

interface MethodAmount {
  readonly method: PaymentMethod;
  readonly amount: TypedNumber;
}

/** How a new cart starts: all of it is paid in cash. */
export const cashTender: Tender = {
  amounts: [{ method: 'cash', amount: 0 }],
  cashReceived: undefined,
  onCredit: false,
  untouched: true,
};

export function paidBy({ amounts }: Pick<Tender, 'amounts'>): number {
  return sumOf(amounts, ({ amount }) => numberIn(amount) ?? 0);
}

export function cashOf({ amounts }: Tender): number {
  return numberIn(amounts.find(({ method }) => method === 'cash')?.amount) ?? 0;
}

export function takes({ amounts }: Tender, method: PaymentMethod): boolean {
  return amounts.some((paid) => paid.method === method);
}

/** The change that the customer gets back. */
export function changeDue(tender: Tender): number {
  return Math.max(0, (numberIn(tender.cashReceived) ?? 0) - cashOf(tender));
}

/**
 * Adds or removes a payment method. An added one gets the part of `due` that is not paid yet. If all is paid, the customer has
 * changed their mind, and it takes the place of the last one. Otherwise the whole banknote would be given back as change.
 */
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
  const left = due - paidBy(tender);
  if (left > 0) return { ...tender, amounts: [...amounts, { method, amount: left }] };
  const replaced = amounts.findLast(({ amount }) => (numberIn(amount) ?? 0) > 0);
  const others = amounts.filter((paid) => paid !== replaced);
  return {
    ...tender,
    amounts: [...others, { method, amount: Math.max(0, due - paidBy({ amounts: others })) }],
    cashReceived: replaced?.method === 'cash' ? undefined : cashReceived,
  };
}

/** Lets the customer owe what they do not pay. If no method was chosen yet, they owe all of it. */
export function withCredit(tender: Tender, onCredit: boolean): Tender {
  if (!tender.untouched || !onCredit) return { ...tender, onCredit };
  return { amounts: [], cashReceived: undefined, onCredit, untouched: false };
}

export function withMethodAmount(tender: Tender, method: PaymentMethod, amount: TypedNumber): Tender {
  const amounts = tender.amounts.map((paid) => (paid.method === method ? { method, amount } : paid));
  return { ...tender, amounts, untouched: false };
}

/**
 * Keeps the payment equal to the total when the cart changes. Only for a single method: several were divided by hand.
 */
export function followDue(tender: Tender, due: number): Tender {
  const [only, ...others] = tender.amounts;
  if (!only || others.length > 0 || tender.onCredit) return tender;
  return { ...tender, amounts: [{ ...only, amount: due }] };
}
