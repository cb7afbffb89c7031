import type { JsonObject } from '#core/data/json.ts';
import { numberOf, objectsOf, textOf, textsOf, wholeOf } from '#core/data/json-values.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { Reader } from '#core/db/database.ts';
import { listBranches } from '#core/shop/workable-branches.ts';
import { localDataOwner } from '#core/sync/local-shop-data.ts';
import type { DeviceUser } from './device-user.ts';
import type { SessionUser } from './session.ts';

/** What a member may do and where, as the shop has it now. */
export type MemberRights = Pick<SessionUser, 'permissions' | 'highestDiscount' | 'statusTargets'> & {
  readonly permissionsVersion: number;
  readonly branchScope: readonly string[];
  readonly roles?: readonly string[];
  readonly isOwner?: boolean;
};

/** The rights that the server tells of some members, by id. It tells them with each pull, and when it ends a session. */
export function toldRights(told: unknown): ReadonlyMap<string, MemberRights> {
  return new Map(
    objectsOf(told).flatMap((member): [string, MemberRights][] => {
      const [id, rights] = [textOf(member.user_id), rightsIn(member)];
      return id && rights ? [[id, rights]] : [];
    }),
  );
}

function rightsIn(told: JsonObject): MemberRights | undefined {
  if (!Array.isArray(told.permissions)) return undefined;
  return {
    permissions: new Set(textsOf(told.permissions)),
    permissionsVersion: wholeOf(told.permissions_version) ?? 0,
    highestDiscount: numberOf(told.max_discount_percent),
    statusTargets: Array.isArray(told.status_targets) ? textsOf(told.status_targets) : undefined,
    branchScope: textsOf(told.branch_scope),
    ...(typeof told.is_owner === 'boolean' && { isOwner: told.is_owner }),
    ...(Array.isArray(told.roles) && { roles: textsOf(told.roles) }),
  };
}

/**
 * What changes for a member by the rights that the shop gives them now. Undefined if nothing does, or if they have signed in
 * since and that brought newer ones. `open` are the shop's branches.
 */
export function changedRights(
  known: SessionUser,
  rights: MemberRights | undefined,
  open: readonly string[],
): Partial<SessionUser> | undefined {
  if (!rights || rights.permissionsVersion < (known.permissionsVersion ?? 0)) return undefined;
  const { branchScope } = rights;
  const reached = branchScope.length > 0 ? open.filter((id) => branchScope.includes(id)) : open;
  // One of their branches may have opened since.
  const isOpened = known.branchIds.length > 0 && reached.some((id) => !known.branchIds.includes(id));
  const isSamePlace = !isOpened && sameValue(branchScope, known.branchScope ?? []);
  const branchIds = isSamePlace ? known.branchIds : workplaces(known, branchScope, reached);
  const changes = { ...rights, branchIds };
  return sameValue({ ...known, ...changes }, known) ? undefined : changes;
}

/** The shop's branches, as this device knows them, the main one first. */
export async function branchesHere(read: Reader): Promise<readonly string[]> {
  const tenantId = await localDataOwner(read);
  const branches = tenantId ? await listBranches(read, { tenantId, branchIds: undefined }) : [];
  return branches.map(({ id }) => id);
}

/** The branches that a member works in from now on, the usual one first. Who has several stays where they are. */
function workplaces(
  { branchIds }: SessionUser,
  scope: readonly string[],
  reached: readonly string[],
): readonly string[] {
  // An empty list would open all branches.
  if (reached.length === 0) return scope;
  const usual = reached.filter((id) => id === branchIds[0]);
  return [...new Set([...usual, ...reached])];
}

/** The members of this device, with their present rights for the next time that they sign in offline. */
export function withRights(
  members: readonly DeviceUser[],
  told: ReadonlyMap<string, MemberRights>,
  open: readonly string[],
): readonly DeviceUser[] {
  const current = members.map((member) => {
    const changes = changedRights(member.user, told.get(member.user.id), open);
    return changes ? { ...member, user: { ...member.user, ...changes } } : member;
  });
  return members.some((member, index) => member !== current[index]) ? current : members;
}
