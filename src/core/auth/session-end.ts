import type { ApiError } from '#core/api/api-error.ts';
import { objectsOf, textOf, wholeOf } from '#core/data/json-values.ts';
import type { MemberStanding } from './member-standing.ts';
import type { AuthSession, SignOutReason } from './session.ts';

/** What a member asked the server to delete, noted until it has said whether it did. */
export interface DeletionWish {
  readonly userId: string;
  readonly scope: 'account' | 'shop';
}

interface SessionEnd {
  readonly reason: SignOutReason;
  /** This device's data are to be erased too. */
  readonly wipe: boolean;
  /** How the members of this device stand with the shop, by their ids: nobody could tell it later. */
  readonly standings: ReadonlyMap<string, MemberStanding>;
}

/** What it means for this device that the server has refused a session for good. */
export function sessionEnd({ user }: AuthSession, { body }: ApiError, wish?: DeletionWish): SessionEnd {
  const { members, deleted } = body?.meta ?? {};
  const standings = new Map(
    objectsOf(members).map((member) => [textOf(member.id) ?? '', standingOf(member)]),
  );
  const own = standings.get(user.id);
  if (deleted === 'account' || deleted === 'shop') {
    const wipe = wish?.userId === user.id && wish.scope === deleted;
    return { reason: deleted === 'shop' ? 'shopDeleted' : 'accountDeleted', wipe, standings };
  }
  const isChanged = (own?.credentialsVersion ?? 0) > (user.credentialsVersion ?? Number.POSITIVE_INFINITY);
  const reason =
    own?.status === 'deactivated' ? 'accountClosed' : isChanged ? 'passwordChanged' : 'sessionExpired';
  return { reason, wipe: false, standings };
}

function standingOf(member: { readonly [field: string]: unknown }): MemberStanding {
  return {
    credentialsVersion: wholeOf(member.credentials_version) ?? 0,
    status: member.status === 'deactivated' ? 'deactivated' : 'active',
  };
}
