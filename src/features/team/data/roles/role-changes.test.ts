/*
 * Checks how unsaved changes to a role's rights are counted, and how the limit on statuses
 * disappears and returns.
 */
import { expect, it } from 'vitest';
import { caseStatuses } from '#core/codes/cases.ts';
import { readRole } from './role.ts';
import { changesOfRights, toggled, withStatusToggled } from './role-changes.ts';

const { rights } = readRole({ permissions: ['cases.edit', 'parts.view'], max_discount_percent: null });

it('counts what differs, in whatever order it was chosen', () => {
  // Removing and adding again moves 'cases.edit' to the end of the set, so a comparison by order
  // would report a change.
  const permissions = toggled(toggled(rights.permissions, 'cases.edit'), 'cases.edit');
  expect(changesOfRights(rights, { ...rights, permissions }).count).toBe(0);
  const changed = {
    permissions: new Set(['parts.view', 'cash.manage']),
    // Stored differently from no limit, so it is a change.
    maxDiscountPercent: 100,
    statusTargets: withStatusToggled(undefined, 'cancelled'),
  };
  // One right added, one removed, the discount and the statuses: 1 + 1 + 1 + 1 = 4.
  expect(changesOfRights(rights, changed)).toEqual({
    added: ['cash.manage'],
    removed: ['cases.edit'],
    discount: true,
    statuses: true,
    count: 4,
  });
});

it('knows no limit again once every status is back', () => {
  // Starting from no limit, each step removes one status, which ends in an empty set. That allows
  // nothing and must stay distinct from undefined, which allows everything.
  const none = caseStatuses.all.reduce(withStatusToggled, undefined);
  expect(none).toEqual(new Set());
  expect(caseStatuses.all.reduce(withStatusToggled, none)).toBeUndefined();
});
