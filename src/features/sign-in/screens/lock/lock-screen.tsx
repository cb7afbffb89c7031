/*
 * Finds out which member is to unlock the app and shows either the form for that member or a list
 * to pick from. The device's users are loaded on opening and narrowed down by lockMembers for the
 * current session. The picked id is kept here, and the picker and the form change it through
 * callbacks. Using another account means signing out of the device first.
 */
import { mdiLockOutline } from '@mdi/js';
import { useEffect, useState } from 'react';
import { deviceUserListProvider, deviceUsersProvider } from '#core/auth/device-users.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { canReachServer, noWayBack, offlineSignOut, signOutOfDevice } from '#core/auth/sign-out.ts';
import { signOutLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { Icon } from '#core/ui/icon.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { useDocumentTitle } from '#core/ui/page/use-document-title.ts';
import { lockMembers } from '../../data/lock-members.ts';
import styles from './lock-screen.module.css';
import { MemberPicker } from './member-picker.tsx';
import { otherAccount } from './texts.ts';
import { UnlockMember } from './unlock-member.tsx';

/** Hides the shop until a member unlocks the app. */
export function LockScreen() {
  const t = useText();
  const container = useContainer();
  const session = useWatch(currentSessionProvider);
  const users = useWatch(deviceUsersProvider);
  // An id rather than a member, so the lookup below uses the current list. An id that is no longer
  // in it leads back to the picker.
  const [selected, select] = useState<string>();
  const signOut = useAction(async () => {
    // If the server can be reached, no question is asked. Otherwise the user must confirm, and
    // declining leaves the session alone.
    if ((await canReachServer(container)) || (await confirmOfflineSignOut()))
      await signOutOfDevice(container);
  });
  // Nothing is rendered until the users are there. The void keeps the promise from being returned,
  // since React expects an effect to return a cleanup function or nothing.
  useEffect(() => void container.read(deviceUserListProvider).load(), [container]);

  function confirmOfflineSignOut(): Promise<boolean> {
    const question = { title: t(offlineSignOut), message: t(noWayBack), confirmLabel: t(signOutLabel) };
    return confirmDanger(container, question);
  }

  useDocumentTitle(session?.tenant.name);
  // Placed after the last hook, which is why the title above has to cope with a missing session.
  if (!session || !users) return null;
  const members = lockMembers(users, session);
  // A single member needs no choice, so the picker is skipped and the form gets no way back to it.
  const only = members.length === 1 ? members[0] : undefined;
  // With two members and nothing picked yet, this is undefined and the picker shows.
  const member = only ?? members.find(({ user }) => user.id === selected);
  return (
    <main className={styles.page}>
      <div className={styles.column}>
        <header className={styles.shop}>
          <Icon path={mdiLockOutline} size={40} />
          <h1 className={styles.name}>
            <UserText lines={2}>{session.tenant.name}</UserText>
          </h1>
        </header>
        {member ? (
          <UnlockMember
            key={member.user.id}
            member={member}
            isSignedIn={member.user.id === session.user.id}
            onSwitchUser={only ? undefined : () => select(undefined)}
          />
        ) : (
          <MemberPicker members={members} onPick={select} />
        )}
        <IntentButton
          label={t(otherAccount)}
          variant="transparent"
          loading={signOut.busy}
          onPress={signOut.run}
          testId="auth.lock.other_account"
        />
      </div>
    </main>
  );
}
