/*
 * Draws the avatar of the signed-in member as a menu button with two entries. The profile entry
 * hands over to the parent through `onProfile`, while the entry for switching users runs the lock
 * action here.
 */
import { MemberAvatar } from '#core/auth/member-avatar.tsx';
import { currentSessionProvider } from '#core/auth/session.ts';
import { switchUser } from '#core/auth/texts.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { MenuButton } from '#core/ui/menu/menu-button.tsx';
import { accountOf, myProfile } from './texts.ts';

/** Shows who is signed in, so that the next member on a shared device notices if it is somebody else. */
export function AccountMenu({ onProfile }: { onProfile: () => void }) {
  const t = useText();
  const container = useContainer();
  // Without a session the name is an empty text, so the button still draws.
  const name = useWatch(currentSessionProvider)?.user.name ?? '';
  // The code for locking is only imported when the entry is pressed. The container is taken during
  // render, since hooks cannot be called inside the action.
  const lock = useAction(async () => {
    const { lockForOthers } = await import('#core/auth/lock-for-others.ts');
    await lockForOthers(container);
  });
  return (
    <MenuButton
      label={t(accountOf, { name: isolate(name) })}
      actions={[
        { label: t(myProfile), onPress: onProfile, testId: 'users.account.profile' },
        {
          label: t(switchUser),
          onPress: lock.run,
          testId: 'users.account.switch_user',
        },
      ]}
      testId="users.account.menu"
    >
      <MemberAvatar name={name} radius={14} />
    </MenuButton>
  );
}
