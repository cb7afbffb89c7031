import { type Permission, permissions } from '#core/auth/permissions.ts';
import { reachesAllBranches } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { type JsonObject, readJson, readTexts } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { mergeChanges } from '#core/data/merge-changes.ts';
import type { Row } from '#core/db/table.ts';
import { Refusal } from '../../http/refusal.ts';
import type { roles } from '../../store/server-tables.ts';
import type { Member } from '../member.ts';

export interface RoleRights {
  /** Owners may do everything, including what later versions add. */
  readonly isOwner: boolean;
  readonly permissions: readonly Permission[];
  /** The highest discount, in percent. Null means no limit. */
  readonly maxDiscountPercent: number | null;
  /** The statuses that members may move a repair to. Null means any. */
  readonly statusTargets: readonly CaseStatus[] | null;
}

export function rightsOf({
  isOwner,
  maxDiscountPercent,
  ...stored
}: Pick<Row<typeof roles>, keyof RoleRights>): RoleRights {
  if (isOwner) return { isOwner, permissions, maxDiscountPercent: null, statusTargets: null };
  const granted = readTexts(stored.permissions);
  const targets = readJson(stored.statusTargets);
  return {
    isOwner,
    permissions: permissions.filter((permission) => granted.includes(permission)),
    maxDiscountPercent,
    statusTargets: Array.isArray(targets) ? targets.filter(caseStatuses.has) : null,
  };
}

export function storedRights({ isOwner, permissions, maxDiscountPercent, statusTargets }: RoleRights) {
  return {
    isOwner,
    permissions: JSON.stringify(permissions),
    maxDiscountPercent,
    statusTargets: statusTargets && JSON.stringify(statusTargets),
  };
}

export type ChosenRights = Omit<RoleRights, 'isOwner'>;

/**
 * The rights to store for a role. Where the request says what its author had `seen`, only what they changed is applied
 * to the role as it stands now.
 */
export function rightsToBe(body: JsonObject, standing: ChosenRights): ChosenRights {
  const chosen = rightsIn(body);
  const told = optional(body, 'seen', 'object');
  if (!told) return chosen;
  const merged = mergeChanges(withStatuses(rightsIn(told)), withStatuses(chosen), withStatuses(standing));
  const isAnyStatus = merged.statusTargets.length === caseStatuses.all.length;
  return { ...merged, ...(isAnyStatus && { statusTargets: null }) };
}

const withStatuses = ({ permissions, maxDiscountPercent, statusTargets }: ChosenRights) => ({
  permissions,
  maxDiscountPercent,
  statusTargets: statusTargets ?? caseStatuses.all,
});

/** The rights that a request gives to a role. */
function rightsIn(body: JsonObject): ChosenRights {
  const chosen = required(body, 'permissions', 'list');
  const max = optional(body, 'max_discount_percent', 'number') ?? null;
  const targets = optional(body, 'status_targets', 'list');
  return {
    permissions: permissions.filter((permission) => chosen.includes(permission)),
    maxDiscountPercent: max === null ? null : Math.min(Math.max(max, 0), 100),
    statusTargets: targets ? caseStatuses.all.filter((status) => targets.includes(status)) : null,
  };
}

export const noRights: RoleRights = {
  isOwner: false,
  permissions: [],
  maxDiscountPercent: 0,
  statusTargets: [],
};

/** The limits that a member has in their own role. */
export function limitsOf({
  highestDiscount,
  statusTargets,
}: Member): Pick<RoleRights, 'maxDiscountPercent' | 'statusTargets'> {
  return { maxDiscountPercent: highestDiscount ?? null, statusTargets: statusTargets ?? null };
}

/**
 * Why a member may not give these rights: nobody can give rights that they do not have. Rights that the role or the
 * member had `before` may stay.
 */
export function refusalToGive(
  giver: Member,
  given: RoleRights,
  before: RoleRights = noRights,
): Refusal | undefined {
  if (giver.isOwner) return undefined;
  const own = { isOwner: false, permissions: [...giver.permissions], ...limitsOf(giver) };
  const isHeld =
    (!given.isOwner || before.isOwner) &&
    holds([own, before], given, allowedBy) &&
    holds([own, before], given, statusesOf);
  if (!isHeld) return new Refusal(403, 'cannot_grant_unheld_permission');
  const max = discountOf(own);
  if (discountOf(given) <= Math.max(max, discountOf(before))) return undefined;
  return new Refusal(403, 'discount_limit_exceeded', { meta: { max } });
}

/** Why a member may not give somebody this role. Members of some branches can give no role that works in all of them. */
export function refusalToGiveRole(
  giver: Member,
  role: Row<typeof roles>,
  before?: Row<typeof roles>,
): Refusal | undefined {
  const isBeyond = reachesAllBranches(role.name) && !reachesAllBranches(before?.name);
  if (isBeyond && giver.branchIds.length > 0) return new Refusal(403, 'branch_not_allowed');
  return refusalToGive(giver, rightsOf(role), before && rightsOf(before));
}

/** Permissions that move a repair to a status. */
const leadsTo: Partial<Record<Permission, CaseStatus>> = {
  'cases.cancel': 'cancelled',
  'cases.reopen': 'pending',
};

/**
 * The permissions that really count: one that moves a repair to a status is dropped if the role may not use that
 * status.
 */
export function allowedBy({
  permissions,
  statusTargets,
}: Pick<RoleRights, 'permissions' | 'statusTargets'>): Permission[] {
  return permissions.filter((right) => {
    const status = leadsTo[right];
    return !status || !statusTargets || statusTargets.includes(status);
  });
}

function holds(
  holders: readonly RoleRights[],
  given: RoleRights,
  part: (rights: RoleRights) => readonly string[],
): boolean {
  return part(given).every((right) => holders.some((holder) => part(holder).includes(right)));
}

// A limit only counts together with the permission that it limits.

function discountOf({ permissions, maxDiscountPercent }: RoleRights): number {
  return permissions.includes('discounts.apply') ? (maxDiscountPercent ?? 100) : 0;
}

function statusesOf({ permissions, statusTargets }: RoleRights): readonly CaseStatus[] {
  return permissions.includes('cases.change_status') ? (statusTargets ?? caseStatuses.all) : [];
}
