/*
 * Checks the lookup of moves between statuses: sample pairs cover its three answers, then counts
 * over all pairs of different statuses guard the table as a whole.
 */
import { expect, it } from 'vitest';
import { caseStatuses } from '#core/codes/cases.ts';
import { findCaseTransition } from './case-transitions.ts';

// From quote_refused to in_progress a repair passes inspected and quote_accepted. The lookup tries
// one status in between, so the answer is none.
it.each([
  ['pending', 'inspected', 'SaveDiagnosis'],
  ['delivered', 'pending', 'ReopenCase'],
  ['pending', 'quote_accepted', { through: 'inspected' }],
  ['in_progress', 'quote_accepted', { through: 'inspected' }],
  ['completed', 'delivered', { through: 'ready_for_pickup' }],
  ['pending', 'delivered', 'none'],
  ['quote_refused', 'in_progress', 'none'],
] as const)('leads from %s to %s: %j', (from, to, expected) => {
  const found = findCaseTransition(from, to);
  const answer =
    found.kind === 'direct'
      ? found.transition.command
      : found.kind === 'through'
        ? { through: found.status }
        : 'none';
  expect(answer).toEqual(expected);
});

it('knows 16 moves and 20 detours, none of them out of a cancelled repair', () => {
  // A status paired with itself is left out: in_progress would otherwise count as a detour to
  // itself through waiting_parts.
  const pairs = caseStatuses.all.flatMap((from) =>
    caseStatuses.all
      .filter((to) => to !== from)
      .map((to) => ({ from, kind: findCaseTransition(from, to).kind })),
  );
  const count = (kind: string) => pairs.filter((pair) => pair.kind === kind).length;
  expect([count('direct'), count('through')]).toEqual([16, 20]);
  expect(pairs.filter(({ from, kind }) => from === 'cancelled' && kind !== 'none')).toEqual([]);
});
