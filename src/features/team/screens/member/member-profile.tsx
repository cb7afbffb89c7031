/*
 * Shows a member's profile as rows of labels and values. Wording that depends on the whole member,
 * such as role and branches, comes from useMemberWords, while the phone number and dates go
 * through useFormats. The rows about the invitation and activation appear only if there is
 * something to say.
 */
import { useText } from '#core/l10n/language.ts';
import { languageLabel, languageNames } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { MemberStatus, useMemberWords } from '../../components/member-facts.tsx';
import type { TeamMember } from '../../data/team-member.ts';
import * as words from '../../texts.ts';
import * as texts from './texts.ts';

export function MemberProfile({ member }: { member: TeamMember }) {
  const t = useText();
  const format = useFormats();
  const say = useMemberWords();
  // The invitation date needs both the 'invited' status and invitedAt, so it disappears once the
  // status changes, even if the date is still set. activatedAt is shown whatever the status.
  const { phone, status, locale, invitedAt, activatedAt } = member;
  // Kept in a variable because a falsy result drops its row altogether.
  const invitation = say.invitation(member);
  return (
    <Section title={t(texts.profile)} testId="staff-profile">
      <LabelValueRow label={t(words.phone)} value={format.phone(phone)} />
      <LabelValueRow label={t(words.status)} value={<MemberStatus status={status} />} />
      <LabelValueRow label={t(words.role)} value={say.role(member)} />
      <LabelValueRow label={t(words.branch)} value={say.branches(member)} />
      <LabelValueRow label={t(languageLabel)} value={t(languageNames[locale])} />
      <LabelValueRow label={t(words.lastActivity)} value={say.lastActivity(member)} />
      {status === 'invited' && invitedAt !== undefined && (
        <LabelValueRow label={t(texts.invitedOn)} value={format.date(invitedAt)} />
      )}
      {invitation && <LabelValueRow label={t(words.status)} value={invitation} />}
      {activatedAt !== undefined && (
        <LabelValueRow label={t(texts.memberSince)} value={format.date(activatedAt)} />
      )}
    </Section>
  );
}
