/*
 * Checks that each path exported by a feature's `paths.ts` leads to a route, so that a link and
 * the route table can't drift apart unnoticed. The files are found by a pattern, so those of a new
 * feature take part without a change here.
 */
import { expect, it } from 'vitest';
import { locate } from './locate.ts';

const modules = import.meta.glob<Record<string, string | ((...parts: string[]) => string)>>(
  '../../features/*/paths.ts',
  { eager: true },
);

it('finds a page at every path that the features give', () => {
  const paths = Object.values(modules).flatMap((paths) => Object.values(paths));
  // Functions get two parts, and those that take fewer ignore the rest. The slash in 'a/b' is
  // there on purpose: a function that doesn't encode it adds a segment to the path, and a route
  // parameter doesn't match across a slash.
  const urls = paths.map((path) => (typeof path === 'string' ? path : path('a/b', 'c')));
  // If the pattern matched no files, the list would be empty and the next check would pass without
  // testing anything.
  expect(urls.length).toBeGreaterThan(10);
  expect(urls.filter((url) => !locate(url))).toEqual([]);
});
