/*
 * Defines the columns of the team's table. The columns made here pair a cell with a sort value,
 * which is taken from the member's data and not from the displayed text, so the order does not
 * change with the viewer's language. The cells are small components because they need hooks for
 * words and formats, which a plain `value` function could not call safely.
 */
import { staffStatuses } from '#core/codes/staff.ts';
import { deviceCount } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Note } from '#core/ui/layout/note.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { menuColumn } from '#core/ui/list/menu-column.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { MemberStatus, useMemberWords } from '../../components/member-facts.tsx';
import type { TeamMember } from '../../data/team-member.ts';
import * as texts from '../../texts.ts';
import styles from './member-columns.module.css';

export const memberColumns: readonly Column<TeamMember>[] = [
  {
    key: 'name',
    title: texts.name,
    value: (member) => <Name member={member} />,
    // In lower case, so that capital letters do not separate names that belong together.
    sort: ({ name }) => name.toLowerCase(),
    share: 3,
    minWidth: 200,
  },
  {
    key: 'role',
    title: texts.role,
    value: (member) => <Fact member={member} of="role" />,
    // The French label is used whatever language is shown. A member without a role has no sort
    // value.
    sort: ({ role }) => role?.label.fr,
    share: 2,
    minWidth: 120,
  },
  {
    key: 'branch',
    title: texts.branches,
    value: (member) => <Fact member={member} of="branches" />,
    // Only the first branch counts. Members of all branches have an empty list, and so no sort
    // value.
    sort: ({ branches }) => branches[0]?.name,
    share: 2,
    minWidth: 120,
    desktopOnly: true,
  },
  {
    key: 'status',
    title: texts.status,
    value: (member) => <Standing member={member} />,
    // Sorts by the position in the list of statuses and not by the alphabet.
    sort: ({ status }) => staffStatuses.all.indexOf(status),
    width: 200,
  },
  {
    key: 'last_activity',
    title: texts.lastActivity,
    value: (member) => <Fact member={member} of="lastActivity" />,
    sort: ({ lastActivityAt }) => lastActivityAt,
    width: 160,
    desktopOnly: true,
  },
  {
    key: 'devices',
    title: texts.devices,
    value: (member) => <Devices member={member} />,
    // The number itself, because as text 10 would come before 9.
    sort: ({ devicesCount }) => devicesCount,
    align: 'end',
    width: 120,
    desktopOnly: true,
  },
  menuColumn,
];

interface MemberProps {
  member: TeamMember;
}

function Name({ member: { id, name, phone } }: MemberProps) {
  const format = useFormats();
  return (
    <span className={styles.lines} data-testid={`staff-${id}`}>
      <strong>
        <UserText>{name}</UserText>
      </strong>
      <Note>{format.phone(phone)}</Note>
    </span>
  );
}

/**
 * `of` picks one of the functions that the hook returns. The hook itself runs the same way for
 * each fact, so one component serves three columns.
 */
function Fact({ member, of }: MemberProps & { of: 'role' | 'branches' | 'lastActivity' }) {
  return useMemberWords()[of](member);
}

/**
 * Adds a second line only if there is something to say about an invitation.
 */
function Standing({ member }: MemberProps) {
  const invitation = useMemberWords().invitation(member);
  return (
    <span className={styles.lines}>
      <span>
        <MemberStatus status={member.status} />
      </span>
      {invitation && <Note>{invitation}</Note>}
    </span>
  );
}

/**
 * Also says it in words when the count is 0, whereas the card leaves that out.
 */
function Devices({ member }: MemberProps) {
  return useText()(deviceCount, { count: member.devicesCount });
}
