/*
 * Checks where the signals send a location. One table follows the redirects to their end with
 * `settle`, a second asks `redirect` for a single step with one permission held, and the last test
 * goes through combinations of signals in search of circles. The first two start from `working`, a
 * state that holds nobody back, and replace only what differs.
 */
import { describe, expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import type { SessionState } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { redirect, type Signals, settle } from './redirects.ts';
import { branchRoutes, fullScreenRoutes } from './route-table.ts';

/**
 * These permissions belong to the session's user. `redirect` reads `Signals.permissions` instead,
 * so a case about permissions has to set that field; changing `held` here has no effect on it.
 */
function signedIn(held: readonly string[] = permissions, passwordChangeRequired = false): SessionState {
  const user = { permissions: new Set(held), branchIds: ['B1'], passwordChangeRequired };
  return { status: 'signedIn', session: someSession(user) };
}

/**
 * The first sync is 'complete' because 'due' would send every page of the shop to '/sync/first',
 * and 'inBackground' or undefined would let that page stay open.
 */
const working: Signals = {
  updateRequired: false,
  session: signedIn(),
  locked: false,
  wipe: undefined,
  firstSync: 'complete',
  permissions: new Set(permissions),
};
const loading: SessionState = { status: 'loading' };
const signedOut: SessionState = { status: 'signedOut', reason: 'none' };
/**
 * It differs from `signedOut` only in the reason, but that decides about the public pages: they
 * stay open there, except '/blocked', while here each of them leads to '/blocked'.
 */
const revoked: SessionState = { status: 'signedOut', reason: 'deviceRevoked' };

/** Where a location leads. `changes` are the differences from an ordinary working day. */
const cases: [name: string, differs: Partial<Signals>, from: string, to: string][] = [
  ['a working user stays', {}, '/cases/C1?tab=notes', '/cases/C1?tab=notes'],
  ['a working user has nothing to do at sign-in', {}, '/login', '/'],
  ['the session is being read', { session: loading }, '/cases', '/starting'],
  ['signed out, a public page stays', { session: signedOut }, '/login/shop', '/login/shop'],
  ['signed out, the shop is closed', { session: signedOut }, '/cases', '/welcome'],
  ['signed out, nothing is blocked', { session: signedOut }, '/blocked', '/welcome'],
  ['revoked, even sign-in is blocked', { session: revoked }, '/login', '/blocked'],
  [
    'signed out to have the data erased',
    { session: signedOut, wipe: 'device_revoked' },
    '/login',
    '/blocked',
  ],
  ['the lock is being read', { locked: undefined }, '/cases', '/starting'],
  [
    'locked comes before a new password',
    { locked: true, session: signedIn([], true) },
    '/change-password',
    '/lock',
  ],
  ['unlocked again', {}, '/lock', '/'],
  ["another shop's data wait to be erased", { wipe: 'other_shop' }, '/cases', '/blocked'],
  ['a revoked wipe is no hold of a signed-in user', { wipe: 'device_revoked' }, '/cases', '/cases'],
  ['a new password is due', { session: signedIn([], true) }, '/me', '/change-password'],
  ['the first sync holds', { firstSync: 'due' }, '/customers', '/sync/first'],
  ['the first sync holds from the welcome page on', { firstSync: 'due' }, '/welcome', '/sync/first'],
  ['the lock comes before the first sync', { firstSync: 'due', locked: true }, '/sync/first', '/lock'],
  ['the first sync runs in the background', { firstSync: 'inBackground' }, '/customers', '/customers'],
  ['its page can still be opened', { firstSync: 'inBackground' }, '/sync/first', '/sync/first'],
  ['its page closes when it is complete', {}, '/sync/first', '/'],
  ['whether it is due is being read', { firstSync: undefined }, '/customers', '/customers'],
  [
    'the payments lead to the cash drawer if a member may only count that',
    { permissions: new Set(['cash.manage']) },
    '/payments',
    '/cash-register',
  ],
  [
    'the payments lead to the expenses if a member may only record those',
    { permissions: new Set(['expenses.manage']) },
    '/payments',
    '/expenses',
  ],
  [
    'an update is required, signed out too',
    { updateRequired: true, session: signedOut },
    '/login',
    '/blocked',
  ],
  [
    'an update is required, on the page that says so',
    { updateRequired: true, session: signedOut },
    '/blocked',
    '/blocked',
  ],
];

// The differences are spread over `working`, so an explicit undefined replaces the value there.
// The cases in which a signal is still being read depend on this.
it.each(cases)('%s', (_name, differs, from, to) => {
  // `settle` shows where the user ends up, not just the next step. With the first sync due,
  // '/welcome' leads to '/', and '/' leads on to '/sync/first', where it rests. A location that
  // may stay comes back as it was given, with its query.
  expect(settle(from, (path) => redirect(path, { ...working, ...differs }))).toBe(to);
});

describe('permissions', () => {
  // The rule with the longest path decides alone: `reports.financial` opens '/sales/history' but
  // not '/sales', and `sales.create` opens a used device but not '/used-devices/buy'. The import
  // page has no rule of its own, so the one for '/settings' applies, and `data.import` is not
  // enough. No rule fits '/scan', so it opens with whatever is held.
  it.each([
    ['/cases/new', 'cases.create', true],
    ['/cases/new', 'cases.view_all', false],
    ['/cases/C1', 'cases.view_assigned', true],
    ['/cases/C1', 'cases.create', false],
    ['/used-devices/D1', 'sales.create', true],
    ['/used-devices/buy', 'sales.create', false],
    ['/sales/history', 'reports.financial', true],
    ['/sales', 'reports.financial', false],
    ['/users/roles', 'roles.manage', true],
    ['/users/U1', 'roles.manage', false],
    ['/settings/import-export/import', 'data.import', false],
    ['/scan', 'parts.view', true],
  ] as const)('%s with %s alone: %s', (path, held, opens) => {
    // A refused page leads to '/'. Only '/payments' can lead elsewhere, and that is covered by the
    // cases above.
    expect(redirect(path, { ...working, permissions: new Set([held]) })).toBe(opens ? undefined : '/');
  });
});

it('settles from every location, whatever the signals say', () => {
  // The route patterns serve as locations just as they are, such as '/cases/:caseId'. That is
  // enough, since the redirect rules compare fixed paths and their beginnings, not the values of
  // parameters.
  const paths = [fullScreenRoutes, ...Object.values(branchRoutes)].flat().map((route) => route.path);
  const sessions = [loading, signedOut, revoked, signedIn(), signedIn([], true)];
  const stuck = [];
  // Five sessions, three states of the lock, two of the wipe, four of the first sync and two of
  // the update make 240 combinations, and each is tried with every path.
  for (const session of sessions)
    for (const locked of [undefined, true, false])
      for (const wipe of [undefined, 'other_shop'] as const)
        for (const firstSync of [undefined, 'due', 'inBackground', 'complete'] as const)
          for (const updateRequired of [true, false]) {
            // Without any permission, each page that asks for one is refused and leads to '/'. The
            // dashboard therefore has to stay open to everybody, or this would become a circle.
            const now = { session, locked, wipe, firstSync, updateRequired, permissions: new Set<never>() };
            // `settle` answers '/not-found' for a circle or too many steps. No route has that
            // path, so the answer can't be confused with a page that was reached.
            stuck.push(...paths.filter((path) => settle(path, (at) => redirect(at, now)) === '/not-found'));
          }
  expect(stuck).toEqual([]);
});
