/*
 * Lists members as buttons with avatar, name and role, and reports the id of the pressed one. It
 * holds no state: the lock screen remembers the choice and then replaces this list with the form
 * for that member.
 */
import type { DeviceUser } from '#core/auth/device-user.ts';
import { MemberAvatar } from '#core/auth/member-avatar.tsx';
import { staffRoles } from '#core/codes/staff.ts';
import { useText } from '#core/l10n/language.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import styles from './member-picker.module.css';
import { whoAreYou } from './texts.ts';

interface MemberPickerProps {
  members: readonly DeviceUser[];
  onPick: (userId: string) => void;
}

export function MemberPicker({ members, onPick }: MemberPickerProps) {
  const t = useText();
  return (
    <>
      <h2 className={styles.question}>{t(whoAreYou)}</h2>
      <ul className={styles.members}>
        {members.map(({ user: { id, name, roles } }) => {
          // Only the first role counts. One that staffRoles cannot read is shown as its raw text
          // instead of a translated label, and a member without roles gets no role line.
          const role = staffRoles.read(roles[0]);
          return (
            <li key={id}>
              <button
                type="button"
                className={styles.member}
                onClick={() => onPick(id)}
                data-testid={`auth.lock.user.${id}`}
              >
                <MemberAvatar name={name} radius={28} />
                <span className={styles.name}>
                  <UserText lines={2}>{name}</UserText>
                </span>
                {roles[0] && (
                  <span className={styles.role}>{role ? t(staffRoles.labels[role]) : roles[0]}</span>
                )}
              </button>
            </li>
          );
        })}
      </ul>
    </>
  );
}
