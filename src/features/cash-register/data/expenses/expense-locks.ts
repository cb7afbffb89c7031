import { dayOf } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import type { Expense } from './list-expenses.ts';
import type { lockTexts } from './texts.ts';

/** Why an expense stays as it is. */
export type ExpenseLock = keyof typeof lockTexts;

type Lockable = Pick<
  Expense,
  'voidedAt' | 'category' | 'cashSessionId' | 'sessionStatus' | 'method' | 'createdAt'
>;

export function voidLock(expense: Lockable): ExpenseLock | undefined {
  if (expense.voidedAt !== null) return 'voided';
  if (expense.category === 'used_device_purchase') return 'buyback';
  // A session that is not on this device locks nothing.
  return expense.sessionStatus !== null && expense.sessionStatus !== 'open' ? 'sessionClosed' : undefined;
}

/** What was not paid from a drawer can be put right on its own day; afterwards it is voided and entered anew. */
export function editLock(expense: Lockable, now: number, zone: Zone): ExpenseLock | undefined {
  const { cashSessionId, method, createdAt } = expense;
  const isOfEarlierDay = dayOf(createdAt, zone) !== dayOf(now, zone);
  return (
    voidLock(expense) ??
    (cashSessionId === null && method !== 'cash' && isOfEarlierDay ? 'earlierDay' : undefined)
  );
}
