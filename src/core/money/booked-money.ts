import type { PaymentType } from '#core/codes/payments.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';

// Adds up the money for a repair or a sale. Papers and the accountant's files take their sums from here.

/**
 * An entry in the books for a repair or sale: a payment, a refund, a write-off, or the reversal of one of these. Money that
 * went out is negative.
 */
export interface BookedMoney {
  readonly id: string;
  readonly type: PaymentType;
  readonly amount: number;
  /** The part of the payment that was not needed, and became the customer's credit. */
  readonly credited: number;
  readonly reversedPaymentId: string | null;
}

/** The sums of a repair's or sale's entries. `paid` is what came in, without refunds, reversals and credit. */
export interface MoneySums {
  readonly refunded: number;
  readonly reversed: number;
  readonly credited: number;
  /** Negative if a customer was refunded a payment whose cheque then bounced. */
  readonly paid: number;
  /** What the shop has written off. It counts as settled, though nobody paid it. */
  readonly givenUp: number;
}

/**
 * Adds up the entries of a repair or sale.
 *
 *     const { paid, givenUp } = sumsOf(money);
 *     const owed = total - paid - givenUp;
 */
export function sumsOf(money: readonly BookedMoney[]): MoneySums {
  const real = money.filter(({ type }) => type !== 'write_off');
  const sum = (some: readonly BookedMoney[]) => sumOf(some, ({ amount }) => amount);
  const gone = real.filter(({ amount }) => amount < 0);
  const credited = sumOf(real, (one) => one.credited);
  return {
    refunded: -sum(gone.filter(({ type }) => type !== 'reversal')),
    reversed: -sum(gone.filter(({ type }) => type === 'reversal')),
    credited,
    paid: sum(real) - credited,
    givenUp: sum(money) - sum(real),
  };
}

/** Leaves out payments that were fully reversed, together with their reversals, as no paper shows them. */
export function withoutReversed<Money extends BookedMoney>(money: readonly Money[]): Money[] {
  const pairs = groupBy(money, ({ id, reversedPaymentId }) => reversedPaymentId ?? id);
  return money.filter(({ id, reversedPaymentId }) => {
    const pair = pairs.get(reversedPaymentId ?? id)!;
    const isGone = [pair.map(({ amount }) => amount), pair.map(({ credited }) => credited)].every(
      (amounts) => sumOf(amounts) === 0,
    );
    return pair.length === 1 || !isGone;
  });
}

/**
 * Divides the money of a repair that came back among its visits, by what each cost. Payments go to the oldest visit first,
 * refunds come out of the latest. The entries must be in order of time.
 *
 *     shareOut([payment(6000), payment(1500)], [7000, 2000]) // [[payment(6000), payment(1000)], [payment(500)]]
 */
export function shareOut<Money extends BookedMoney>(
  money: readonly Money[],
  totals: readonly number[],
): Money[][] {
  const visits = totals.map((total) => ({ total, settled: 0, money: [] as Money[] }));
  const last = visits.at(-1);
  function give(visit: (typeof visits)[number] | undefined, one: Money, part: number): void {
    if (!visit || part === 0) return;
    visit.settled += part;
    const isWhole = part === one.amount - one.credited;
    visit.money.push(isWhole ? one : { ...one, amount: part, credited: 0 });
  }
  for (const one of withoutReversed(money)) {
    let left = one.amount - one.credited;
    for (const visit of left > 0 ? visits : []) {
      const part = visit === last ? left : Math.min(left, Math.max(0, visit.total - visit.settled));
      left -= part;
      give(visit, one, part);
    }
    for (const visit of left < 0 ? visits.toReversed() : []) {
      const part = Math.max(left, -Math.max(0, visit.settled));
      left -= part;
      give(visit, one, part);
    }
    // What remains was refunded beyond all payments.
    give(visits[0], one, left);
  }
  return visits.map((visit) => visit.money);
}
