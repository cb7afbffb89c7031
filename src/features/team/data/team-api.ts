/*
 * Reads the shop's team from the server and sends changes to it: inviting, editing, resending and
 * cancelling. Reads go through the API client, while writes go through `ServerAction` with a text
 * for the offline case. The providers hold what was read, and the writes leave them as they are,
 * so a caller has to run `reloadTeam` after a change. Inviting also has a way to recover from a
 * lost answer, which looks the person up by phone in a newly read team.
 */
import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { nothingIfUnknown } from '#core/api/api-error.ts';
import { dataIn, done } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { newId } from '#core/data/new-id.ts';
import type { Language } from '#core/l10n/text.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { type Container, family, type Live, liveBy, service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { MadeAfterAll } from '#core/sync/made-after-all.ts';
import { type ServerAction, serverActionProvider } from '#core/sync/server-action.ts';
import type { Unanswered } from '#core/sync/unanswered-calls.ts';
import { needsServer } from '../texts.ts';
import { readMember, readTeam, type Team, type TeamMember } from './team-member.ts';

/**
 * Sent to the server as `send_via`, and used as the key into `channels` and `sentBy` in the form's
 * texts, so a new channel needs an entry in both.
 */
export type InviteChannel = 'sms' | 'whatsapp';

/** What can be changed about a member. */
export interface MemberValues {
  readonly name: string;
  readonly roleId: number;
  /** An empty list means all branches. */
  readonly branchIds: readonly string[];
  readonly locale: Language;
}

/**
 * Only the rights can be sent as `seen`. A name or language that somebody else changed meanwhile
 * is not part of that comparison.
 */
type MemberRights = Pick<MemberValues, 'roleId' | 'branchIds'>;

/**
 * Only the phone and the channel are required here. The rest may be absent, and its keys are then
 * undefined, which JSON leaves out.
 */
interface NewMember extends Partial<MemberValues> {
  readonly phone: string;
  readonly channel: InviteChannel;
}

/**
 * What the server answers to an invitation. `link` is an empty text if the answer has none.
 */
export interface Invitation {
  readonly member: TeamMember;
  readonly link: string;
  /** Opens a chat with the invitation's link. Empty if there is none. */
  readonly whatsappLink: string;
}

/** Calls the server for the team: `container.read(teamApiProvider).invite(id, member)`. */
export const teamApiProvider = service('teamApi', (ref) =>
  createTeamApi(ref.watch(apiClientProvider), ref.watch(serverActionProvider)),
);

function createTeamApi(client: ApiClient, server: ServerAction) {
  const offline = needsServer;
  const team = (): Promise<Team> => client.call({ path: '/api/v1/users', read: readTeam });

  /** Somebody who was invited although the answer was lost. */
  async function findInvited(lost: readonly Unanswered[]) {
    // Reads the team anew instead of using `teamProvider`, because a copy loaded before the lost
    // call could not contain the person.
    const { members } = await team();
    // Calls without a matching member add nothing to the list, so `[0]` is the first match, or
    // undefined if nobody was invited.
    return lost.flatMap(({ id, body }) => {
      // The body holds the phone as it was typed, only trimmed, so it has to be brought into the
      // account form before it can equal a member's phone.
      const phone = accountPhone(textOf(objectOf(body).phone) ?? '');
      const invited = members.find((member) => member.phone === phone);
      return invited ? { id, told: new MadeAfterAll(invited.name) } : [];
    })[0];
  }

  return {
    team,
    // A single member comes inside `data`, which `dataIn` takes out. `readTeam` gets the whole
    // answer instead, because the roles and branches are in `meta` beside the members.
    member: (id: string): Promise<TeamMember> =>
      client.call({ path: url`/api/v1/users/${id}`, read: (answer) => readMember(dataIn(answer)) }),
    /** Repeating this with the same id does not invite the person twice. */
    invite(id: string, { phone, channel, ...values }: NewMember): Promise<Invitation> {
      const body = { ...wireValues(values), phone: phone.trim(), send_via: channel };
      const findMade = findInvited;
      return server.act({ id, path: '/api/v1/users', body, offline, read: readInvitation, findMade });
    },
    /** Fields that are left out do not change. Refused if the member's rights differ from those that were `seen`. */
    async change(id: string, changes: Partial<MemberValues>, seen?: Partial<MemberRights>): Promise<void> {
      // Changing only the role from 2 to 3 sends `role_id: 3` with `seen: { role_id: 2 }`. Without
      // `seen` the key is undefined, and there is nothing to compare with.
      const body = { ...wireValues(changes), seen: seen && wireValues(seen) };
      await server.change({ path: url`/api/v1/users/${id}`, body, offline, read: done });
    },
    // Makes a new id for each call, so that every resend is an action of its own. `invite` takes
    // the id from its caller instead, so that a second try can be recognised.
    async resendInvitation(memberId: string): Promise<void> {
      const path = url`/api/v1/users/${memberId}/invitation/resend`;
      await server.act({ id: newId(), path, body: { channel: 'sms' }, offline, read: done });
    },
    async cancelInvitation(memberId: string): Promise<void> {
      const path = url`/api/v1/users/${memberId}/invitation`;
      // Unlike the other calls, this one hands a failure to `nothingIfUnknown` before the caller
      // sees it.
      await server.change({ method: 'DELETE', path, body: {}, offline, read: done }).catch(nothingIfUnknown);
    },
  };
}

/** Only includes fields that are set. */
function wireValues({ name, roleId, branchIds, locale }: Partial<MemberValues>) {
  // An empty `branchIds` list is kept, because it means all branches. Only undefined means that
  // nothing was said about them.
  return { name: name?.trim(), role_id: roleId, branch_ids: branchIds, locale };
}

/**
 * The two links are at the top of the answer, beside `data`, so this takes the whole answer and
 * not just the member.
 */
function readInvitation(answer: unknown): Invitation {
  const { invitation_url: link, whatsapp_url: whatsappLink } = objectOf(answer);
  return {
    member: readMember(dataIn(answer)),
    link: textOf(link) ?? '',
    whatsappLink: textOf(whatsappLink) ?? '',
  };
}

const noTeam: Team = { members: [], roles: [], branches: [] };

/**
 * The request's path names no shop, so the tie to the current shop comes from `shopIdProvider`.
 */
export const teamProvider = liveBy('team', shopIdProvider, noTeam, (ref) =>
  ref.watch(teamApiProvider).team(),
);

/**
 * Derived from `teamProvider` without a request of its own, so refreshing the team also updates
 * the members.
 */
export const teamMembersProvider = service(
  'teamMembers',
  (ref): Live<readonly TeamMember[]> => {
    const team = ref.watch(teamProvider);
    // The status and the other fields are carried over, and only the data is narrowed to the
    // members. Without data the value passes through unchanged, and the cast holds because there
    // is no team in it.
    return team.data ? { ...team, data: team.data.members } : (team as Live<never>);
  },
  { whileWatched: true },
);

/**
 * One provider for each id. Its data can be undefined, so screens need something to show until the
 * member is there.
 */
export const teamMemberProvider = family((id: string) =>
  liveBy<string, TeamMember | undefined>('teamMember', shopIdProvider, undefined, (ref) =>
    ref.watch(teamApiProvider).member(id),
  ),
);

/** Updates the screens after a change. */
export function reloadTeam(container: Pick<Container, 'refresh'>, memberId?: string): void {
  // `teamMembersProvider` needs no refresh here because it follows the team. The single member is
  // read by a separate request, and so has to be named.
  container.refresh(teamProvider);
  if (memberId) container.refresh(teamMemberProvider(memberId));
}
