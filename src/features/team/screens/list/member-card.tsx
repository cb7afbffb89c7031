/*
 * Sums up a member in a card with at most three lines: the phone, the place, and either the
 * invitation or the latest activity with the devices.
 */
import { deviceCount } from '#core/l10n/counts/repairs.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { MemberStatus, useMemberWords } from '../../components/member-facts.tsx';
import type { TeamMember } from '../../data/team-member.ts';

export function MemberCard({ member }: { member: TeamMember }) {
  const t = useText();
  const format = useFormats();
  const say = useMemberWords();
  const { phone, lastActivityAt, devicesCount } = member;
  // The facts about activity appear only if `say.invitation` gives null or undefined. Empty lines
  // are filtered out, so a member without activity and with 0 devices gets no blank third line.
  // The text of a line is also its React key.
  const lines = [
    format.phone(phone),
    joinFacts(say.place(member)),
    say.invitation(member) ??
      // These facts need labels, because words such as "never" or "none" mean nothing alone.
      joinFacts([
        lastActivityAt !== undefined && say.lastActivity(member),
        devicesCount > 0 && t(deviceCount, { count: devicesCount }),
      ]),
  ].filter(Boolean);
  return (
    <ListCard
      title={member.name}
      details={lines.map((line) => <FactLine key={line}>{line}</FactLine>)}
      end={<MemberStatus status={member.status} />}
      testId={`staff-card-${member.id}`}
    />
  );
}
