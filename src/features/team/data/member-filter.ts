import type { StaffStatus } from '#core/codes/staff.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import type { TeamMember } from './team-member.ts';

/** Which members are listed. */
export interface MemberFilter {
  readonly search: string;
  readonly status: StaffStatus | undefined;
  /** By its name. */
  readonly role: string | undefined;
}

export const wholeTeam: MemberFilter = { search: '', status: undefined, role: undefined };

/** People are found by their name, and by their number as it is dialled or stored. */
export function isListed(member: TeamMember, { search, status, role }: MemberFilter): boolean {
  if (status && member.status !== status) return false;
  if (role && member.role?.name !== role) return false;
  const digits = toLatinDigits(search).replace(/\D/g, '');
  const numbers = [member.phone, member.phone.replace('+213', '0')];
  return (
    plain(member.name).includes(plain(search)) || numbers.some((phone) => digits && phone.includes(digits))
  );
}

/** Without accents and capitals. */
function plain(text: string): string {
  return text.trim().normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
}
