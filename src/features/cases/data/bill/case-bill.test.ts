/*
 * Checks what one device is billed by its decision and the billing mode.
 */
import { expect, it } from 'vitest';
import { billableAmount } from './case-bill.ts';

const device = { decision: 'accepted', agreedPrice: 8000, diagnosisFee: 500 } as const;

// A mode of null does not set off the default `agreed`, yet ends at the agreed price too.
it.each([
  [{}, null, 8000],
  [{}, 'actual', 9000],
  [{}, 'higher', 9000],
  [{}, 'lower', 8000],
  [{ agreedPrice: null }, null, 9000],
  [{ decision: 'pending' }, null, 0],
  [{ decision: 'refused' }, 'actual', 500],
  [{ decision: 'not_repairable' }, null, 500],
] as const)('bills a device %j in mode %s with %i', (change, mode, amount) => {
  expect(billableAmount({ ...device, ...change }, 9000, mode)).toBe(amount);
});
