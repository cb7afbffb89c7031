/*
 * Signs members in one after another and checks when a picked period falls back to its preset: for
 * another member, but not for a new session of the same one.
 */
import { expect, it } from 'vitest';
import { sessionControllerProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { Container } from '#core/providers/index.ts';
import { periodOf } from '#core/time/period.ts';
import { listedDays } from './listed-days.ts';

it('shows nobody the days that another member has picked', () => {
  const container = new Container();
  const { period } = listedDays('payments', 'today');
  const signIn = (facts: Parameters<typeof someSession>[0]) =>
    container.set(sessionControllerProvider, { status: 'signedIn', session: someSession(facts) });
  signIn({ id: 'amel' });
  container.set(period, periodOf('last30', 0));
  // A new token or another right does not reset the state.
  signIn({ id: 'amel', isOwner: true });
  // The second session yields a new array with the same two ids, and the choice lasts only because
  // equal ids count as no change.
  expect(container.read(period).preset).toBe('last30');
  signIn({ id: 'karim' });
  expect(container.read(period).preset).toBe('today');
});
