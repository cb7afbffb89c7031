/*
 * Checks that a new filter takes the list of active repairs back to its first page, however many
 * pages were loaded before.
 */
import { expect, it } from 'vitest';
import { Container } from '#core/providers/index.ts';
import {
  activeCaseFilterProvider,
  activeCaseLimitProvider,
  CASES_PER_PAGE,
  everyActiveCase,
} from './active-case-view.ts';

it('goes back to one page of repairs when the filter changes', () => {
  const container = new Container();
  const loadMore = () => container.set(activeCaseLimitProvider, (limit) => limit + CASES_PER_PAGE);
  loadMore();
  loadMore();
  // One page of 500 at the start and two more make 1500.
  expect(container.read(activeCaseLimitProvider)).toBe(1_500);
  container.set(activeCaseFilterProvider, { ...everyActiveCase, search: 'écran' });
  expect(container.read(activeCaseLimitProvider)).toBe(500);
});
