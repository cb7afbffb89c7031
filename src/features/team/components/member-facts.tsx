/*
 * Turns the facts of a team member into words and a status badge, so that pages describe members
 * alike. useMemberWords reads the language, the formats and the current time once, and the
 * functions it returns share them. They are plain functions, not hooks, so they can be called in
 * loops and conditions.
 */
import { type StaffStatus, staffStatuses } from '#core/codes/staff.ts';
import { listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { nowProvider } from '#core/time/now.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';
import type { TeamMember } from '../data/team-member.ts';
import * as texts from '../texts.ts';

/**
 * Borrows tones that are named after other statuses. The Record type requires a tone for each
 * StaffStatus, so a new status does not compile without one.
 */
const tones: Readonly<Record<StaffStatus, StatusTone>> = {
  active: 'accepted',
  invited: 'waitingParts',
  deactivated: 'cancelled',
};

export function MemberStatus({ status }: { status: StaffStatus }) {
  return <StatusBadge tone={tones[status]} size="s" label={useText()(staffStatuses.labels[status])} />;
}

/** Describes members in the same words everywhere: `const say = useMemberWords(); say.role(member)` */
export function useMemberWords() {
  const t = useText();
  const format = useFormats();
  // Watched rather than read once, so an invitation can turn into an expired one while the page is
  // open.
  const now = useWatch(nowProvider);
  const role = ({ role }: TeamMember) => (role ? t(role.label) : '—');
  // An empty list means all branches, not none. `all` lets `place` use a wording that fits after
  // the role.
  const branches = ({ branches }: TeamMember, all = texts.allBranches) =>
    branches.length > 0 ? listed(branches.map(({ name }) => name)) : t(all);
  return {
    role,
    branches,
    /** The role and branches, to be shown in one line. */
    place: (member: TeamMember) => [role(member), branches(member, texts.inAllBranches)],
    lastActivity: ({ lastActivityAt }: TeamMember) =>
      lastActivityAt === undefined ? t(texts.never) : format.dateTime(lastActivityAt),
    /** How long the invitation is valid. Undefined if the member has no pending one. */
    invitation({ status, invitationExpiresAt: until }: TeamMember): string | undefined {
      if (status !== 'invited' || until === undefined) return undefined;
      // An invitation that ends exactly now still counts as valid.
      if (until < now) return t(texts.invitationExpired);
      return t(texts.invitationExpires, { date: format.date(until) });
    },
  };
}
