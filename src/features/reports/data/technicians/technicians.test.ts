/*
 * Pins down how a technician's work is measured: repairTime takes a list of status changes,
 * commissionBaseOf a closed repair and the chosen basis. Both are called with plain values,
 * without a database.
 */
import { expect, it } from 'vitest';
import type { CaseStatus } from '#core/codes/cases.ts';
import type { ClosedCycle } from '../closed-cycles.ts';
import { type CommissionBasis, commissionBaseOf } from './commission.ts';
import { repairTime } from './repair-time.ts';

type Moves = [CaseStatus, number][];

// The clock starts at the first in_progress and stops at the first completed after it. In the
// second row that is from 2 to 9, so 7, and only the wait from 3 to 8 counts as waiting.
it.each<[string, Moves, ReturnType<typeof repairTime>]>([
  [
    'at once',
    [
      ['in_progress', 1],
      ['completed', 5],
    ],
    { whole: 4, waiting: 0 },
  ],
  [
    'with a part to wait for, which also was waited for before',
    [
      ['waiting_parts', 0],
      ['in_progress', 2],
      ['waiting_parts', 3],
      ['in_progress', 8],
      ['completed', 9],
    ],
    { whole: 7, waiting: 5 },
  ],
  [
    'and begun again once it was done',
    [
      ['in_progress', 1],
      ['completed', 5],
      ['in_progress', 7],
      ['completed', 20],
    ],
    { whole: 4, waiting: 0 },
  ],
  [
    'never begun',
    [
      ['pending', 1],
      ['completed', 5],
    ],
    undefined,
  ],
  [
    'never done',
    [
      ['completed', 0],
      ['in_progress', 1],
      ['ready_for_pickup', 5],
    ],
    undefined,
  ],
])('measures a repair: %s', (_, moves, time) => {
  expect(repairTime(moves.map(([to, at]) => ({ to, at })))).toEqual(time);
});

const device = { billedShare: 10, earned: 10, laborEarned: 6, partsCost: 3, decision: 'accepted' };
const refused = { ...device, billedShare: 1, decision: 'refused' };
const atLoss = { ...device, billedShare: 2, earned: 2 };

// A refused device counts only for billed: 10 + 1 + 2 = 13, while labor is 6 + 6 = 12. A loss
// counts as 0 in the profit, so the result is 10 - 3 = 7 and not 6. An unknown parts cost makes
// the profit null but leaves labor as it is.
it.each<[CommissionBasis, object, number | null]>([
  ['labor', {}, 12],
  ['profit', {}, 7],
  ['profit', { devices: [{ ...device, earned: 8 }] }, 5],
  ['billed', {}, 13],
  ['billed', { isWarranty: true }, 0],
  ['profit', { devices: [{ ...device, partsCost: null }] }, null],
  ['labor', { devices: [{ ...device, partsCost: null }] }, 6],
])('gives a share in the %s of a repair, with %j', (basis, changed, base) => {
  const repair = { isWarranty: false, devices: [device, refused, atLoss], ...changed };
  expect(commissionBaseOf(repair as unknown as ClosedCycle, basis)).toBe(base);
});
