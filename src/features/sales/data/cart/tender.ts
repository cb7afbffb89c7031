import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';

/**
 * How the customer pays for the cart. What a way to pay covers follows from the total and from what was typed, never from the
 * order in which somebody tapped: see `covering`.
 */
export interface Tender {
  /** The amounts by method, in the order in which the methods were chosen. */
  readonly amounts: readonly MethodAmount[];
  /** The method for which nobody typed an amount. It pays whatever the others leave. */
  readonly rest: PaymentMethod | undefined;
  /** The cash that the customer hands over. It can be more than the price; the difference is their change. */
  readonly cashReceived: TypedNumber;
  /** Whatever is not paid becomes the customer's debt. */
  readonly onCredit: boolean;
  /** Nobody has chosen a method yet, so cash is assumed. The first choice replaces it. */
  readonly untouched: boolean;
}

interface MethodAmount {
  readonly method: PaymentMethod;
  readonly amount: TypedNumber;
}

/** How a new cart starts: all of it is paid in cash. */
export const cashTender: Tender = {
  amounts: [{ method: 'cash', amount: 0 }],
  rest: 'cash',
  cashReceived: undefined,
  onCredit: false,
  untouched: true,
};

/** The same ways to pay for another total. */
export function covering(tender: Tender, due: number): Tender {
  const { amounts, rest } = tender;
  const left = Math.max(0, due - paidBy({ amounts: amounts.filter(({ method }) => method !== rest) }));
  return {
    ...tender,
    amounts: amounts.map((paid) => (paid.method === rest ? { ...paid, amount: left } : paid)),
  };
}

export function paidBy({ amounts }: Pick<Tender, 'amounts'>): number {
  return sumOf(amounts, ({ amount }) => numberIn(amount) ?? 0);
}

export function takes({ amounts }: Tender, method: PaymentMethod): boolean {
  return amounts.some((paid) => paid.method === method);
}

/** The cash that is asked for. */
export function cashDue({ amounts }: Tender): number {
  return numberIn(amounts.find(({ method }) => method === 'cash')?.amount) ?? 0;
}

/** The change that the customer gets back. */
export function changeDue(tender: Tender): number {
  return Math.max(0, (numberIn(tender.cashReceived) ?? 0) - cashDue(tender));
}

/**
 * Adds or removes a payment method. An added one pays what is left after the amounts that were typed, in place of the one that
 * did so before: the customer has changed their mind.
 */
export function withMethod(tender: Tender, method: PaymentMethod): Tender {
  const isAdded = !takes(tender, method);
  const replaced = isAdded ? tender.rest : method;
  const amounts = tender.amounts.filter((paid) => paid.method !== replaced);
  return withCashAlone({
    ...tender,
    amounts: isAdded ? [...amounts, { method, amount: 0 }] : amounts,
    rest: isAdded ? method : tender.rest === method ? undefined : tender.rest,
    cashReceived: replaced === 'cash' ? undefined : tender.cashReceived,
    untouched: false,
  });
}

/** Lets the customer owe what they do not pay. If no method was chosen yet, they owe all of it. */
export function withCredit(tender: Tender, onCredit: boolean): Tender {
  if (!tender.untouched || !onCredit) return withCashAlone({ ...tender, onCredit });
  return { amounts: [], rest: undefined, cashReceived: undefined, onCredit, untouched: false };
}

/** Cash that is left as the only way pays all: the field for its share is gone. */
function withCashAlone(tender: Tender): Tender {
  const isAlone = !tender.onCredit && tender.amounts.every(({ method }) => method === 'cash');
  return isAlone && takes(tender, 'cash') ? { ...tender, rest: 'cash' } : tender;
}

export function withMethodAmount(tender: Tender, method: PaymentMethod, amount: TypedNumber): Tender {
  const amounts = tender.amounts.map((paid) => (paid.method === method ? { method, amount } : paid));
  return { ...tender, amounts, rest: tender.rest === method ? undefined : tender.rest, untouched: false };
}
