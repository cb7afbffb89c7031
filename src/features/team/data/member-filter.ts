import type { StaffStatus } from '#core/codes/staff.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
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
  const digits = toLatinDigits(search).replace(/\D/g, '');
  const numbers = [member.phone, member.phone.replace('+213', '0')];
  return (
    plain(member.name).includes(plain(search)) || numbers.some((phone) => digits && phone.includes(digits))
  );
}

/** The text in lower case and without accents. */
function plain(text: string): string {
  return text.trim().normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
}
