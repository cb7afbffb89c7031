/*
 * Makes a list of repairs by arithmetic on the row index, without randomness, so the same `count`
 * and `now` give the same rows. Remainders with different divisors mix the statuses, missing
 * values, debts and dates.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { DAY } from '#core/time/durations.ts';
import type { CaseSummary } from '../data/case-summary.ts';

const customers = [
  'Amel Benali',
  'محمد بوزيد',
  'Sarl Informatique El Bahdja de Bab Ezzouar',
  'Karim Haddad',
  'سميرة قاسي',
];
const devices = ['Samsung Galaxy A54', 'iPhone 12', null, 'Xiaomi Redmi Note 13 Pro', 'MacBook Air M1'];
const problems = ['Écran cassé', 'الشاشة لا تستجيب للمس', "Ne charge plus depuis une chute dans l'eau"];
const technicians = ['Yacine', 'نور الدين', null];

/** Repairs of a made-up shop, for the gallery. */
export function someCases(count: number, now: number): CaseSummary[] {
  return Array.from({ length: count }, (_, index) => {
    // Row 1 takes entry 7 % 5 = 2. `customerId` also repeats every five rows, so an id keeps its
    // name as long as `customers` has five entries. The `!` only quiets the type: a `null` device
    // still comes out.
    const pick = <T>(values: readonly T[]) => values[(index * 7) % values.length]!;
    const technician = technicians[index % technicians.length]!;
    // Promises fall on both sides of `now`: row 0 is three days late, row 3 is due now, row 6 in
    // three days.
    return {
      id: `case-${index}`,
      reference: `MNT-${String(1200 - index).padStart(6, '0')}`,
      status: caseStatuses.all[index % 8]!,
      customerId: `customer-${index % 5}`,
      customerName: pick(customers),
      customerPhone: index % 4 === 3 ? null : `+2135551234${10 + (index % 80)}`,
      isCustomerForgotten: false,
      device: pick(devices),
      problem: pick(problems),
      priority: index % 6 === 0 ? 'urgent' : 'normal',
      technicianId: technician,
      technicianName: technician,
      receivedAt: now - (index % 12) * DAY,
      promisedAt: index % 3 === 0 ? now + ((index % 7) - 3) * DAY : null,
      readyAt: null,
      closedAt: null,
      estimatedPrice: null,
      agreedTotal: (index % 9) * 250_000,
      billedTotal: 0,
      balance: index % 4 === 0 ? 350_000 : 0,
      currentCycle: index % 9 === 0 ? 2 : 1,
      itemCount: index % 5 === 0 ? 3 : 1,
      dirty: index % 7 === 0,
      demo: index === 4,
    };
  });
}
