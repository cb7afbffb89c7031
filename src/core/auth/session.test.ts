/*
 * Checks, with a session put into a container, that the member's permissions lose the steps
 * leading to a status outside their role.
 */
import { expect, it } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import { currentPermissionsProvider, currentSessionProvider } from './session.ts';
import { someSession } from './some-session.ts';

// `cases.cancel` leads to `cancelled` and `cases.reopen` to `pending`, so the second row loses
// only the former. `cases.edit` leads to no status and stays.
it.each([
  [undefined, ['cases.cancel', 'cases.reopen', 'cases.edit']],
  [
    ['pending', 'completed'],
    ['cases.reopen', 'cases.edit'],
  ],
  [[], ['cases.edit']],
])('offers no step of a repair that leads past %j, the statuses of a role', (statusTargets, expected) => {
  const permissions = new Set(['cases.cancel', 'cases.reopen', 'cases.edit']);
  const session = someSession({ permissions, statusTargets });
  const container = new Container([override(currentSessionProvider, () => session)]);
  expect([...container.read(currentPermissionsProvider)]).toEqual(expected);
});
