/*
 * Checks how a location finds its route and which pages open along with it. The first two tests
 * cover `locate`, with its path parameters and its query; the last covers `placeOf`, which calls
 * `locate` for the location and for each path above it. They use the real route table, so a
 * changed path or order there shows up here.
 */
import { expect, it } from 'vitest';
import { branchDestinations } from './destinations.ts';
import { locate, placeOf } from './locate.ts';

// '/cases/new' would fit '/cases/:caseId' too, so the rows with fixed names fail if a parameter is
// tried first. A slash at the end and the query are dropped before matching. Parameters are
// decoded, 'a%20b' to 'a b', but '100%' is no valid escape: `decodeURIComponent` throws, and the
// raw value is kept.
it.each([
  ['/cases/new', '/cases/new', {}],
  ['/cases/C1', '/cases/:caseId', { caseId: 'C1' }],
  ['/cases/to-send/', '/cases/to-send', {}],
  ['/parts/count?from=list', '/parts/count', {}],
  ['/customers/new', '/customers/new', {}],
  ['/settings/printers/documents', '/settings/printers/documents', {}],
  ['/settings/printers/a%20b', '/settings/printers/:printerId', { printerId: 'a b' }],
  ['/parts/100%', '/parts/:id', { id: '100%' }],
  ['/reports/margin', '/reports/:report', { report: 'margin' }],
])('%s shows %s', (url, path, params) => {
  const found = locate(url);
  expect(found?.route.path).toBe(path);
  expect(found?.at.params).toEqual(params);
});

// `URLSearchParams.get` gives null for a missing name, which `locate` turns into undefined. The
// empty string of `q=` has to survive that, so `??` is right there and `||` would not be.
it('tells an absent query value from an empty one', () => {
  const query = locate('/scan?q=&focus=1')?.at.query;
  expect([query?.('q'), query?.('focus'), query?.('scan')]).toEqual(['', '1', undefined]);
});

// After the URL come the branch, its stack, and the pages that cover the shell. For
// '/customers/C1/edit' the paths above are '/customers' and '/customers/C1'; both have a route in
// the branch, so they form the stack, and the editor lies over them. '/notifications' has no path
// above it, so it stands alone in the settings branch. '/cases/C1/nowhere' has no route, so the
// pages above it are not opened either.
it.each([
  ['/', 'dashboard', ['/'], []],
  ['/customers/C1?tab=repairs', 'customers', ['/customers', '/customers/C1?tab=repairs'], []],
  ['/notifications', 'settings', ['/notifications'], []],
  ['/used-devices/buy', 'used_devices', ['/used-devices'], ['/used-devices/buy']],
  ['/customers/C1/edit', 'customers', ['/customers', '/customers/C1'], ['/customers/C1/edit']],
  ['/quotes/Q1/edit', undefined, [], ['/quotes', '/quotes/Q1', '/quotes/Q1/edit']],
  ['/cases/C1/nowhere', undefined, [], ['/cases/C1/nowhere']],
])('%s opens above the pages that lead to it', (url, branch, stack, over) => {
  const place = placeOf(url);
  // The branch is an index, and that of the dashboard is 0, so it is compared with undefined
  // instead of being tested for truth.
  expect(place.branch === undefined ? undefined : branchDestinations[place.branch]?.key).toBe(branch);
  expect([place.stack, place.over]).toEqual([stack, over]);
});
