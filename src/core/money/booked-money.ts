import type { PaymentType } from '#core/codes/payments.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';

// What money counts for a repair or a sale. Papers and the accountant's files take their sums from here.

/**
 * What the books say of one repair or sale: a payment, a refund, a loss, or what took one of them back. What went out is
 * below zero.
 */
export interface BookedMoney {
  readonly id: string;
  readonly type: PaymentType;
  readonly amount: number;
  /** What of it was not needed: it is its customer's credit. */
  readonly credited: number;
  readonly reversedPaymentId: string | null;
}

/** What came in, less what was refunded, reversed and credited, is what was paid. */
export interface MoneySums {
  readonly refunded: number;
  readonly reversed: number;
  readonly credited: number;
  /** Below zero where somebody got back what they had paid with a cheque that bounced. */
  readonly paid: number;
  /** What the shop has given up to be paid: it is settled, though nobody paid it. */
  readonly givenUp: number;
}

/**
 * What the books come to, whatever became of each payment.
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

/** Without what was taken back whole: no paper lists a payment that bounced beside its reversal. */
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
 * Which money is for which visit of a repair that came back, by what each visit cost: the oldest is paid first, and what goes
 * back comes out of the latest. The money has to be in its order.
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
    // More went back than is left of what was paid.
    give(visits[0], one, left);
  }
  return visits.map((visit) => visit.money);
}
