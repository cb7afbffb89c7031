import { dayOf } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import type { Expense } from './list-expenses.ts';
import type { lockTexts } from './texts.ts';

/** Why an expense can no longer be changed. */
export type ExpenseLock = keyof typeof lockTexts;

type Lockable = Pick<
  Expense,
  'voidedAt' | 'category' | 'cashSessionId' | 'sessionStatus' | 'method' | 'createdAt'
>;

export function voidLock(expense: Lockable): ExpenseLock | undefined {
  if (expense.voidedAt !== null) return 'voided';
  if (expense.category === 'used_device_purchase') return 'buyback';
  // The session may be unknown to this device. Then the expense can be changed.
  return expense.sessionStatus !== null && expense.sessionStatus !== 'open' ? 'sessionClosed' : undefined;
}

/**
 * Why an expense cannot be edited. One that was not paid in cash can be edited on the day it was entered. Later it can
 * only be voided and entered anew.
 */
export function editLock(expense: Lockable, now: number, zone: Zone): ExpenseLock | undefined {
  const { cashSessionId, method, createdAt } = expense;
  const isOfEarlierDay = dayOf(createdAt, zone) !== dayOf(now, zone);
  return (
    voidLock(expense) ??
    (cashSessionId === null && method !== 'cash' && isOfEarlierDay ? 'earlierDay' : undefined)
  );
}
