import { invalidMobile } from '#core/auth/texts.ts';
import { textLimits } from '#core/data/text-limits.ts';
import type { Language } from '#core/l10n/text.ts';
import { chooseAnOption } from '#core/l10n/words.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { missing, tooLong, tooShort } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { InviteChannel, MemberValues } from '../../data/team-api.ts';
import type { Team, TeamMember } from '../../data/team-member.ts';

/** The form's fields for an existing member. */
export interface TypedMember {
  readonly name: string;
  readonly roleId: number | undefined;
  /** The ids joined to one text, because a choice has a single value. Empty means all branches. */
  readonly branchIds: string;
  readonly locale: Language;
}

export interface TypedInvitation extends TypedMember {
  readonly phone: string;
  readonly sendVia: InviteChannel;
}

/** The branches that somebody can let a member into: all, or those among which they work themselves. */
export function branchesToGive({ branches }: Team, own: readonly string[]): Team['branches'] {
  return own.length === 0 ? branches : branches.filter(({ id }) => own.includes(id));
}

/** `own` are the branches of whoever invites. None means all. */
export function newInvitation(team: Team, own: readonly string[]): TypedInvitation {
  const offered = branchesToGive(team, own);
  const usual = offered.find(({ isDefault }) => isDefault) ?? (own.length > 0 ? offered[0] : undefined);
  const branchIds = usual?.id ?? '';
  return { name: '', phone: '', roleId: undefined, branchIds, locale: 'fr', sendVia: 'sms' };
}

export function typedMember({ name, role, branches, locale }: TeamMember): TypedMember {
  return { name, roleId: role?.id, branchIds: branchChoice(branches), locale };
}

export function branchChoice(branches: readonly { readonly id: string }[]): string {
  return branches.map(({ id }) => id).join(' ');
}

export function checkMember({ name, roleId }: TypedMember): Problems<TypedMember> {
  return {
    name: missing(name) ?? tooShort(name, 2) ?? tooLong(name, textLimits.member.name),
    roleId: roleId === undefined ? chooseAnOption : undefined,
  };
}

export function checkInvitation(typed: TypedInvitation): Problems<TypedInvitation> {
  const { phone } = typed;
  return {
    ...checkMember(typed),
    phone: missing(phone) ?? (accountPhone(phone) ? undefined : invalidMobile),
  };
}

/** Converts the form's fields for the server. Only includes those that are set. */
export function memberValues({ branchIds, ...typed }: Partial<TypedMember>): Partial<MemberValues> {
  const { name, roleId, locale } = typed;
  return {
    ...(name !== undefined && { name }),
    ...(roleId !== undefined && { roleId }),
    ...(branchIds !== undefined && { branchIds: branchIds.split(' ').filter(Boolean) }),
    ...(locale !== undefined && { locale }),
  };
}
