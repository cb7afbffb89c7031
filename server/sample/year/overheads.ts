/*
 * Adds the running costs of the first branch, timed by counting open days instead of calendar
 * dates. The large ones go straight into the book as expenses, the small ones are paid from the
 * till.
 */
import { expenses } from '#core/db/tables/expenses.ts';
import { HOUR } from '#core/time/durations.ts';
import type { Workshop } from './workshop.ts';

const monthly = [
  { category: 'rent', amount: 6_500_000, method: 'bank_transfer', note: 'Loyer' },
  { category: 'salaries', amount: 14_000_000, method: 'bank_transfer', note: 'Salaires' },
  { category: 'electricity', amount: 850_000, method: 'ccp_baridimob', note: 'Électricité et internet' },
] as const;

/** Regular expenses: rent and such every month, small ones every week. */
export function addOverheads({ book, till }: Workshop, openings: readonly number[]): void {
  const { shop, random } = book;
  const branchId = shop.branches[0]!.id;
  for (const [day, at] of openings.entries()) {
    // Today is in the list even before the shop opens.
    if (at > book.now) continue;
    // About 26 open days make a month without Fridays: days 3, 29, 55 and so on.
    if (day % 26 === 3) {
      for (const cost of monthly) {
        book.add(expenses, at, { ...cost, currency: 'DZD', spentAt: at, userId: shop.staff.owner, branchId });
      }
    }
    const noon = at + 3 * HOUR;
    if (day % 6 === 2 && noon <= book.now)
      till.spend(noon, branchId, random.between(3, 12) * 10_000, 'Taxi, pièces à chercher');
  }
}
