/*
 * Checks callbackTime with contacts listed newest first, as listCaseContacts returns them.
 */
import { expect, it } from 'vitest';
import type { ContactOutcome } from '#core/codes/contacts.ts';
import { callbackTime } from './case-contacts.ts';

/**
 * The cycle must be above 1: on a first visit isOfThisVisit accepts contacts of whatever time.
 */
const repair = { status: 'inspected', currentCycle: 2, receivedAt: 10 } as const;

it.each<[string, number | undefined, ...ContactOutcome[]]>([
  ['as long as nobody has called', 99, 'call_back'],
  ['also if nobody answers', 99, 'no_answer', 'call_back'],
  ['but not once somebody has spoken to them', undefined, 'no_answer', 'reached', 'call_back'],
])('tells when a customer wants to be called, %s', (_, expected, ...outcomes) => {
  const contacts = outcomes.map((outcome) => ({
    outcome,
    occurredAt: 20,
    callbackAt: outcome === 'call_back' ? 99 : null,
    isAnswered: false,
  }));
  // The contacts at 20 fall within the visit that began at 10, but before one that began at 30.
  expect(callbackTime(repair, contacts)).toBe(expected);
  // They had asked for that on their last visit.
  expect(callbackTime({ ...repair, receivedAt: 30 }, contacts)).toBeUndefined();
});
