import { listIn } from '#core/api/own-answer.ts';
import { type StaffStatus, staffStatuses } from '#core/codes/staff.ts';
import type { JsonObject } from '#core/data/json.ts';
import { isJsonObject } from '#core/data/json.ts';
import { objectOf, objectsOf, textOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import { type Language, languageCodeOf, languages, type Text } from '#core/l10n/text.ts';

/** A member of the shop, or somebody who was invited. */
export interface TeamMember {
  readonly id: string;
  readonly name: string;
  readonly phone: string;
  readonly status: StaffStatus;
  readonly locale: Language;
  readonly role: RoleSummary | undefined;
  /** The branches they work in. An empty list means all. */
  readonly branches: readonly TeamBranch[];
  readonly invitedAt: number | undefined;
  readonly invitationExpiresAt: number | undefined;
  readonly activatedAt: number | undefined;
  readonly lastActivityAt: number | undefined;
  readonly devicesCount: number;
}

/** A role, as it is offered for a member. */
export interface RoleSummary {
  readonly id: number;
  readonly name: string;
  readonly label: Text;
  /** Empty if the role has no description. */
  readonly description: Text;
  /** False if the role allows more than the viewer's own one. */
  readonly canAssign: boolean;
}

interface TeamBranch {
  readonly id: string;
  readonly name: string;
  readonly isDefault: boolean;
}

/** The team, and the roles and branches to choose from. */
export interface Team {
  readonly members: readonly TeamMember[];
  readonly roles: readonly RoleSummary[];
  readonly branches: readonly TeamBranch[];
}

export function readTeam(answer: unknown): Team {
  const { roles, branches } = objectOf(objectOf(answer).meta);
  return {
    members: listIn(answer).map(readMember),
    roles: objectsOf(roles).map(readRoleSummary),
    branches: objectsOf(branches).map(readBranch),
  };
}

export function readMember(member: JsonObject): TeamMember {
  const { role, branch, branches = branch ? [branch] : [] } = member;
  return {
    id: textOf(member.id) ?? '',
    name: textOf(member.name) ?? '',
    phone: textOf(member.phone) ?? '',
    status: staffStatuses.read(member.status) ?? 'active',
    locale: languageCodeOf(member.locale),
    role: isJsonObject(role) ? readRoleSummary(role) : undefined,
    branches: objectsOf(branches).map(readBranch),
    invitedAt: timeOf(member.invited_at),
    invitationExpiresAt: timeOf(member.invitation_expires_at),
    activatedAt: timeOf(member.activated_at),
    lastActivityAt: timeOf(member.last_activity_at),
    devicesCount: wholeOf(member.devices_count) ?? 0,
  };
}

export function readRoleSummary(role: JsonObject): RoleSummary {
  const name = textOf(role.name) ?? '';
  return {
    id: wholeOf(role.id) ?? 0,
    name,
    label: translated(role.label, name),
    description: translated(role.description, ''),
    canAssign: role.can_assign !== false,
  };
}

/** A text in all languages. Missing translations are replaced by the French one. */
function translated(texts: unknown, otherwise: string): Text {
  const given = objectOf(texts);
  const said = languages.map((language) => [
    language,
    textOf(given[language]) ?? textOf(given.fr) ?? otherwise,
  ]);
  return Object.fromEntries(said) as Text;
}

function readBranch(branch: JsonObject): TeamBranch {
  return {
    id: textOf(branch.id) ?? '',
    name: textOf(branch.name) ?? '',
    isDefault: branch.is_default === true,
  };
}
