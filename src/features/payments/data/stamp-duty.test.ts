/*
 * Checks the stamp duty from the stored tenant settings to the amount in centimes, so reading the
 * settings and computing the duty are tested together.
 */
import { expect, it } from 'vitest';
import { stampDutyFor, stampDutySettingsOf } from './stamp-duty.ts';

const on = { 'tax.stamp_duty_enabled': true };

// 150,001 begins a 16th block of 10,000, hence 1600. At 0.5 percent, 15 blocks give 7.5 dinars,
// which round up to 800 centimes. '2,5' is not a number, so the rate falls back to 1 percent. A
// rate of 0 returns before the minimum applies.
it.each([
  [150_000, {}, 1500],
  [150_001, {}, 1600],
  [1, {}, 100],
  [150_000, { 'tax.stamp_duty_percent': 0.5 }, 800],
  [150_000, { 'tax.stamp_duty_percent': '2,5' }, 1500],
  [1_000_000, { 'tax.stamp_duty_max': 2500 }, 2500],
  [1000, { 'tax.stamp_duty_min': 500 }, 500],
  [150_000, { 'tax.stamp_duty_percent': 0, 'tax.stamp_duty_min': 500 }, 0],
  [150_000, { 'tax.stamp_duty_enabled': false }, 0],
])('stamps %i centimes in cash, set to %j, with %i', (amount, settings, duty) => {
  const payment = { amount, method: 'cash', type: 'final' } as const;
  expect(stampDutyFor(payment, stampDutySettingsOf({ ...on, ...settings }, 'DZD'))).toBe(duty);
});

it('stamps neither cards, nor refunds, nor euros', () => {
  const payment = { amount: 150_000, method: 'cash', type: 'final' } as const;
  const dinars = stampDutySettingsOf(on, 'DZD');
  expect(stampDutyFor({ ...payment, method: 'card_tpe' }, dinars)).toBe(0);
  expect(stampDutyFor({ ...payment, type: 'refund' }, dinars)).toBe(0);
  expect(stampDutyFor(payment, stampDutySettingsOf(on, 'EUR'))).toBe(0);
});
