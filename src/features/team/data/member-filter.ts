import type { StaffStatus } from '#core/codes/staff.ts';
import { hasTyped } from '#core/data/typed-words.ts';
import { phoneSearch } from '#core/phone/search-digits.ts';
import type { TeamMember } from './team-member.ts';

/** The filters of the list of members. */
export interface MemberFilter {
  readonly search: string;
  readonly status: StaffStatus | undefined;
  /** The name of the role. */
  readonly role: string | undefined;
}

export const wholeTeam: MemberFilter = { search: '', status: undefined, role: undefined };

/**
 * Whether a member matches the filters. The search finds names, and phone numbers in national or international form.
 */
export function isListed(member: TeamMember, { search, status, role }: MemberFilter): boolean {
  if (status && member.status !== status) return false;
  if (role && member.role?.name !== role) return false;
  if (hasTyped(member.name, search)) return true;
  const number = phoneSearch(search);
  if (!number) return false;
  return member.phone.includes(number.part) || member.phone.startsWith(`+${number.begins}`);
}
