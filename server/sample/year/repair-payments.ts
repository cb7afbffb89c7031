/*
 * Books what a repair brings in, depending on its ending: diagnosis fees if refused, nothing if
 * cancelled, otherwise a possible deposit and the rest from delivery on. The moves of the cycle
 * give the dates, and amounts of zero or dates after now never reach the till.
 */
import { sumOf } from '#core/data/group-by.ts';
import { categories } from './catalogue.ts';
import type { Ending } from './repair-life.ts';
import { type Cycle, type Repair, timeOf, type Workshop } from './workshop.ts';

const MINUTE = 60_000;

/**
 * A deposit for expensive repairs, and the rest at the counter. Some customers leave with a debt. Returns whether the
 * repair cost anything.
 */
export function takePayments(
  { book, hours, till }: Workshop,
  repair: Repair,
  cycle: Cycle,
  ending: Ending,
): boolean {
  const { random, now } = book;
  const { id: caseId, customerId, branchId, devices } = repair;
  const pay = (at: number, amount: number, type: 'deposit' | 'partial' | 'final') => {
    if (at <= now && amount > 0) till.receive({ at, amount, type, caseId, customerId, branchId });
  };
  if (ending === 'refused') {
    const returnedAt = timeOf(cycle, 'returned_unrepaired');
    const fees = sumOf(devices, ({ owned: { model } }) => categories[model.category].diagnosisFee * 100);
    if (returnedAt) pay(returnedAt, fees, 'final');
    return returnedAt !== undefined;
  }
  if (ending === 'cancelled') return false;
  const total = sumOf(devices, ({ price }) => price);
  // A total of 1,000,000 gives floor(3.33) = 3 steps of 100,000. The deposit stays below the
  // total, so a rest remains.
  const deposit = total > 800_000 && random.chance(0.5) ? Math.floor(total / 300_000) * 100_000 : 0;
  pay(cycle.openedAt + 5 * MINUTE, deposit, 'deposit');
  const deliveredAt = timeOf(cycle, 'delivered');
  // Also false after a deposit, so that addCase gives no invoice number before delivery.
  if (!deliveredAt) return false;
  const rest = total - deposit;
  if (random.chance(0.94)) pay(deliveredAt, rest, 'final');
  else {
    // A rest of 700,000 is split into 300,000 now and 400,000 later. Below 200,000 the first part
    // is zero and is skipped.
    const half = Math.floor(rest / 200_000) * 100_000;
    pay(deliveredAt, half, 'partial');
    if (random.chance(0.6)) pay(hours.after(deliveredAt, random.between(40, 300)), rest - half, 'final');
  }
  return true;
}
