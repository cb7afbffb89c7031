/*
 * Checks the two ways to choose a message: `newsSince` compares a repair before and after a
 * change, while `messageAbout` looks only at how it stands now. The repairs are built with just
 * the status, cycle and devices that these cases need.
 */
import { expect, it } from 'vitest';
import type { CaseStatus, ItemDecision } from '#core/codes/cases.ts';
import type { CaseDetail } from './detail/case-detail.ts';
import { messageAbout, newsSince } from './message-for-status.ts';

const repair = (status: CaseStatus, ...decisions: ItemDecision[]) => priced(status, null, ...decisions);
/**
 * A device's id is its position in the list, so the first device before is compared with the first
 * one after. All devices of a repair share one price.
 */
const priced = (status: CaseStatus, proposedPrice: number | null, ...decisions: ItemDecision[]) =>
  ({
    summary: { status, currentCycle: 1 },
    devices: decisions.map((decision, id) => ({ id, decision, proposedPrice, cycle: 1 })),
  }) as unknown as CaseDetail;

// Each row holds the expected message, then the repair before and after. With an unchanged status,
// news comes from one more lost device (0 to 1) or from another price (22,500 to 27,500).
// `returned_unrepaired` is news only if a device could not be mended, not if all were refused.
it.each([
  ['quote_ready', repair('pending', 'pending', 'pending'), repair('inspected', 'pending', 'not_repairable')],
  ['not_repairable', repair('pending', 'pending'), repair('inspected', 'not_repairable')],
  [
    'not_repairable',
    repair('inspected', 'pending', 'pending'),
    repair('inspected', 'pending', 'not_repairable'),
  ],
  [undefined, repair('inspected', 'not_repairable'), repair('inspected', 'pending')],
  ['quote_ready', priced('inspected', 22_500, 'pending'), priced('inspected', 27_500, 'pending')],
  [undefined, priced('inspected', 22_500, 'pending'), priced('inspected', 22_500, 'pending')],
  ['ready_for_pickup', repair('completed', 'accepted'), repair('ready_for_pickup', 'accepted')],
  [undefined, repair('completed', 'accepted'), repair('completed', 'accepted')],
  [undefined, repair('inspected', 'pending'), repair('quote_accepted', 'accepted')],
  [
    'not_repairable',
    repair('inspected', 'not_repairable'),
    repair('returned_unrepaired', 'not_repairable', 'refused'),
  ],
  [undefined, repair('quote_refused', 'refused'), repair('returned_unrepaired', 'refused')],
])('tells the customer of %s', (expected, before, after) => {
  expect(newsSince(before, after)).toBe(expected);
});

// `returned_unrepaired` suggests `custom` here, although `newsSince` can answer `not_repairable`
// for the same status.
it.each([
  ['quote_ready', repair('inspected', 'pending', 'not_repairable')],
  ['not_repairable', repair('inspected', 'not_repairable', 'not_repairable')],
  ['ready_for_pickup', repair('ready_for_pickup', 'accepted')],
  ['custom', repair('returned_unrepaired', 'not_repairable')],
])('suggests %s to whoever writes to the customer', (expected, standing) => {
  expect(messageAbout(standing)).toBe(expected);
});
