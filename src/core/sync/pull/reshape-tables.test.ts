/*
 * Checks with plain rights objects, and no database, which tables a change of rights or branches
 * touches, and whether a device lacks rows or tables for its next member. The real schema decides
 * the answers, so the expected names depend on its permissions and scopes.
 */
import { expect, it } from 'vitest';
import type { WireRow } from '../wire.ts';
import { getsMoreBranches, getsMoreTables, tablesToReshape } from './reshape-tables.ts';

const amel = { permissions: ['cases.create'], permissions_version: 1, branch_scope: ['alger', 'oran'] };
const ofBranches = expect.arrayContaining(['cases', 'case_notes', 'payments', 'quotes']);

// Without lists of permissions, a changed version means that the rights differ in an unknown way,
// so tables that depend on a right are expected. Branches told for the first time are no change,
// as there is nothing to compare them with.
it.each<[string, WireRow | undefined, WireRow, unknown]>([
  ['nothing was known before', undefined, amel, []],
  ['all is as it was, in another order', amel, { ...amel, branch_scope: ['oran', 'alger'] }, []],
  [
    'a right was won that shows more',
    amel,
    { ...amel, permissions: ['cases.create', 'cash.manage'] },
    ['cash_sessions', 'expenses'],
  ],
  [
    'a right was lost that showed more',
    { ...amel, permissions: ['cash.manage'] },
    { ...amel, permissions: [] },
    ['cash_sessions', 'expenses'],
  ],
  ['a right was won that changes nothing', amel, { ...amel, permissions: [] }, []],
  [
    'rights changed that are not named',
    { permissions_version: 1 },
    { permissions_version: 2 },
    expect.arrayContaining(['parts', 'item_secrets', 'expenses']),
  ],
  ['the member works in other branches', amel, { ...amel, branch_scope: ['alger'] }, ofBranches],
  [
    'branches are told for the first time',
    { permissions_version: 1 },
    { permissions_version: 1, branch_scope: ['alger'] },
    [],
  ],
])('when %s', (_case, before, after, expected) => {
  expect(tablesToReshape(before, after)).toEqual(expected);
});

it('leaves what the whole shop shares when branches change', () => {
  expect(tablesToReshape(amel, { ...amel, branch_scope: [] })).not.toContain('customers');
});

// An empty list stands for all branches: from ['alger'] to [] rows are missing, from [] to
// ['alger'] none are. A null before counts as empty too.
it.each([
  [['alger'], [], true],
  [['alger'], ['alger', 'oran'], true],
  [['alger', 'oran'], ['alger'], false],
  [[], ['alger'], false],
  [null, [], false],
])(
  'knows whether rows are missing when somebody of %j is followed by somebody of %j',
  (were, are, expected) => {
    expect(getsMoreBranches({ branch_scope: were }, { branch_scope: are })).toBe(expected);
  },
);

// In the last case the empty list still counts as told. Comparing the permissions instead would
// find 'cash.manage' new and give true.
it.each([
  [['expenses'], ['cash.manage'], true],
  [['expenses'], ['cases.edit'], false],
  [[], ['cash.manage'], false],
])('knows whether tables are missing: without %j for somebody with %j', (hidden, permissions, expected) => {
  const before = { permissions: ['cases.edit'], hidden_tables: hidden };
  expect(getsMoreTables(before, { permissions })).toBe(expected);
});
