import type { ApiError } from '#core/api/api-error.ts';
import { objectsOf, textOf, wholeOf } from '#core/data/json-values.ts';
import { type MemberRights, toldRights } from './member-rights.ts';
import type { MemberStanding } from './member-standing.ts';
import type { AuthSession, SignOutReason } from './session.ts';

/** A member has asked the server to delete their account or shop, and it has not confirmed that yet. */
export interface DeletionWish {
  readonly userId: string;
  readonly scope: 'account' | 'shop';
}

interface SessionEnd {
  readonly reason: SignOutReason;
  /** This device's data should be erased as well. */
  readonly wipe: boolean;
  /** What the shop says of this device's members, by id. The refusal brings it along, as no later call gets through. */
  readonly standings: ReadonlyMap<string, MemberStanding>;
  readonly rights: ReadonlyMap<string, MemberRights>;
}

/** What the server's final refusal of a session means for this device. */
export function sessionEnd({ user }: AuthSession, { body }: ApiError, wish?: DeletionWish): SessionEnd {
  const { members, deleted } = body?.meta ?? {};
  const standings = new Map(
    objectsOf(members).map((member) => [textOf(member.id) ?? '', standingOf(member)]),
  );
  const rights = toldRights(members);
  const own = standings.get(user.id);
  if (deleted === 'account' || deleted === 'shop') {
    const wipe = wish?.userId === user.id && wish.scope === deleted;
    return { reason: deleted === 'shop' ? 'shopDeleted' : 'accountDeleted', wipe, standings, rights };
  }
  const isChanged = (own?.credentialsVersion ?? 0) > (user.credentialsVersion ?? Number.POSITIVE_INFINITY);
  const reason =
    own?.status === 'deactivated' ? 'accountClosed' : isChanged ? 'passwordChanged' : 'sessionExpired';
  return { reason, wipe: false, standings, rights };
}

function standingOf(member: { readonly [field: string]: unknown }): MemberStanding {
  return {
    credentialsVersion: wholeOf(member.credentials_version) ?? 0,
    status: member.status === 'deactivated' ? 'deactivated' : 'active',
  };
}
