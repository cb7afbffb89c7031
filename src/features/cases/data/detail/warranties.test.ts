/*
 * Checks which warranty ends a repair reports for its current cycle, and that the last day itself
 * still counts as covered. Each case builds a bare repair from pairs of cycle and date, then
 * compares the answer as plain strings.
 */
import { expect, it } from 'vitest';
import { isUnderWarranty } from '../workflow/warranty.ts';
import type { CaseDetail } from './case-detail.ts';
import { caseWarranties } from './warranties.ts';

type End = [cycle: number, until: string | null];

/**
 * The repair is in cycle 2, so a device given cycle 1 belongs to an earlier visit. The first
 * device has a brand to be named by; the second has none, hence `L2` in the expected texts.
 */
const detail = (ends: End[], warrantyUntil: string | null = null) =>
  ({
    summary: { currentCycle: 2 },
    devices: ends.map(([cycle, until], index) => ({
      cycle,
      itemIndex: index + 1,
      labelCode: `L${index + 1}`,
      warrantyUntil: until,
      brand: index === 0 ? 'Samsung' : null,
      model: null,
    })),
    warrantyUntil,
  }) as unknown as CaseDetail;

it.each([
  ['no warranty', detail([[2, null]]), []],
  ['that of an earlier cycle', detail([[1, '2026-05-01']]), []],
  ["the repair's own", detail([[2, null]], '2026-06-01'), ['2026-06-01']],
  [
    'the same for all devices',
    detail([
      [2, '2026-05-01'],
      [2, '2026-05-01'],
      [2, null],
    ]),
    ['2026-05-01'],
  ],
  [
    'one for each device',
    detail([
      [2, '2026-05-01'],
      [2, '2026-08-01'],
    ]),
    ['2026-05-01 Samsung', '2026-08-01 L2'],
  ],
])('tells %s', (_, repair, expected) => {
  // A warranty that holds for the whole repair has no device, and the filter then leaves its date
  // alone.
  const told = caseWarranties(repair).map(({ until, device }) => [until, device?.name].filter(Boolean));
  expect(told.map((words) => words.join(' '))).toEqual(expected);
});

it('counts the last day', () => {
  expect(isUnderWarranty('2026-05-01', '2026-05-01')).toBe(true);
  expect(isUnderWarranty('2026-05-01', '2026-05-02')).toBe(false);
});
