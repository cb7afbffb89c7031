/*
 * Checks the member filter against one invited cashier, adding each partial filter to wholeTeam so
 * that the other criteria stay open.
 */
import { expect, it } from 'vitest';
import { isListed, type MemberFilter, wholeTeam } from './member-filter.ts';
import { readMember } from './team-member.ts';

const member = readMember({
  name: 'Nadia Saïdi',
  phone: '+213550000103',
  status: 'invited',
  role: { name: 'cashier' },
});

// The stored number contains no "0550", so that search matches only if the leading zero is
// dropped: "550" is found in +213550000103, while "551" is not. The name is found without its
// diaeresis.
it.each<[Partial<MemberFilter>, boolean]>([
  [{}, true],
  [{ search: ' saidi' }, true],
  [{ search: '0550 00' }, true],
  [{ search: '0550' }, true],
  [{ search: '٢١٣٥٥' }, true],
  [{ search: '+213' }, true],
  [{ search: 'karim' }, false],
  [{ search: '0551' }, false],
  [{ status: 'invited', role: 'cashier' }, true],
  [{ status: 'active' }, false],
  [{ role: 'owner' }, false],
])('filters by %o', (filter, expected) => {
  expect(isListed(member, { ...wholeTeam, ...filter })).toBe(expected);
});
