/*
 * Checks which statuses a member can give a repair, from the permissions held, the present status
 * and, in the last row, the statuses that the role is limited to.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { movesOf } from './case-moves.ts';

it.each<[Permission[], CaseStatus, CaseStatus[], targets?: CaseStatus[]]>([
  [['cases.change_status'], 'pending', []],
  [['cases.change_status', 'cases.edit'], 'pending', ['inspected']],
  [['cases.change_status', 'cases.cancel'], 'pending', ['cancelled']],
  [['cases.cancel'], 'pending', []],
  [['cases.change_status'], 'inspected', ['quote_accepted', 'quote_refused']],
  [['cases.change_status'], 'in_progress', ['waiting_parts', 'completed']],
  [['cases.change_status', 'cases.set_price'], 'quote_refused', ['inspected', 'returned_unrepaired']],
  [['cases.change_status'], 'delivered', []],
  [['cases.change_status', 'cases.reopen'], 'delivered', ['pending']],
  [['cases.change_status'], 'in_progress', ['completed'], ['completed', 'delivered']],
])('lets who holds %j move a repair that is %s to %j', (permissions, from, expected, targets) => {
  // Targets only narrow the choice: in the last row `waiting_parts` drops out, but `delivered` is
  // not gained, since `in_progress` does not lead there directly.
  const moves = movesOf(new Set(permissions), targets);
  // The result follows the order of `caseStatuses.all`, so the expected lists must too.
  expect(caseStatuses.all.filter((to) => moves.allows(from, to))).toEqual(expected);
  expect(moves.leadFrom(from)).toBe(expected.length > 0);
});
