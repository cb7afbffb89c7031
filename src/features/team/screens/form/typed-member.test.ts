/*
 * Checks which branch the invitation form suggests.
 */
import { expect, it } from 'vitest';
import { newInvitation } from './typed-member.ts';

it('invites people into a branch where whoever invites them works', () => {
  const branches = [
    { id: 'centre', name: 'Centre', isDefault: true },
    { id: 'east', name: 'Est', isDefault: false },
  ];
  const suggestedTo = (own: string[]) => newInvitation({ members: [], roles: [], branches }, own).branchIds;
  // Without own branches the default one is suggested. 'east' alone excludes the default, and with
  // both, the default wins over the first.
  expect([[], ['east'], ['east', 'centre']].map(suggestedTo)).toEqual(['centre', 'east', 'centre']);
});
