/*
 * Brings together the ways in which one member can unlock the app. The PIN pad or the password
 * form comes first, depending on the member, and a button changes between the two if there is a
 * password. Biometrics are offered only to the member named by biometricMemberProvider, and the
 * SMS code only to a signed-in member without a password. Only the SMS way lifts the lock in this
 * component code, while the others rely on the functions they call.
 */
import {
  mdiAccountGroupOutline,
  mdiDialpad,
  mdiFaceRecognition,
  mdiFingerprint,
  mdiFormTextboxPassword,
  mdiMessageProcessingOutline,
} from '@mdi/js';
import { useEffect, useEffectEvent, useState } from 'react';
import { setLocked } from '#core/auth/app-lock.ts';
import { biometricMemberProvider, unlockWithBiometrics } from '#core/auth/biometric-unlock.ts';
import { type DeviceUser, typesPassword } from '#core/auth/device-user.ts';
import { MemberAvatar } from '#core/auth/member-avatar.tsx';
import { currentSessionProvider } from '#core/auth/session.ts';
import { switchUser, unlockReason } from '#core/auth/texts.ts';
import { biometricsProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { smsCode } from '../../texts.ts';
import { PasswordUnlock } from './password-unlock.tsx';
import { PinPad } from './pin-pad.tsx';
import * as texts from './texts.ts';
import styles from './unlock-member.module.css';

interface UnlockMemberProps {
  member: DeviceUser;
  /** Whether the member is the signed-in one. Others take over. */
  isSignedIn: boolean;
  /** Returns to the choice of members. Undefined if there is only one. */
  onSwitchUser: (() => void) | undefined;
}

/** Unlocks the app for one member, by PIN, password or biometrics. */
export function UnlockMember({ member, isSignedIn, onSwitchUser }: UnlockMemberProps) {
  const t = useText();
  const { user } = member;
  // typesPassword decides just the first view. The function runs once per mount, so later renders
  // do not undo the user's own switch. The key that the lock screen sets gives another member a
  // fresh start.
  const [byPassword, setByPassword] = useState(() => typesPassword(member, isSignedIn));
  // The form and the pad replace each other, so switching discards what was typed. The biometric
  // button stays mounted meanwhile, and its prompt therefore does not open again with each switch.
  return (
    <>
      <div className={styles.member}>
        <MemberAvatar name={user.name} radius={36} />
        <h2 className={styles.name}>
          <UserText lines={2}>{user.name}</UserText>
        </h2>
        <p>{t(byPassword ? texts.enterPassword : texts.enterPin)}</p>
      </div>
      {byPassword ? <PasswordUnlock user={user} isSignedIn={isSignedIn} /> : <PinPad member={member} />}
      <div className={styles.others}>
        <BiometricButton userId={user.id} />
        {user.hasPassword && (
          <IntentButton
            // The new key makes the button lose the focus. Otherwise Enter would press it again instead of confirming
            // the PIN.
            key={String(byPassword)}
            label={t(byPassword ? texts.usePin : texts.usePassword)}
            icon={byPassword ? mdiDialpad : mdiFormTextboxPassword}
            variant="transparent"
            onPress={() => setByPassword(!byPassword)}
            testId="auth.lock.other_way"
          />
        )}
        {isSignedIn && !user.hasPassword && <CodeButton />}
        {onSwitchUser && (
          <IntentButton
            label={t(switchUser)}
            icon={mdiAccountGroupOutline}
            variant="transparent"
            onPress={onSwitchUser}
            testId="auth.lock.back"
          />
        )}
      </div>
    </>
  );
}

/** For members who have no password and have forgotten their PIN. */
function CodeButton() {
  const t = useText();
  const container = useContainer();
  const session = useWatch(currentSessionProvider);
  const signIn = useAction(async () => {
    // The dialog needs a session to know who is signing in again.
    if (!session) return;
    const { SignInAgainDialog } = await import('../../components/sign-in-again/sign-in-again-dialog.tsx');
    // Closing the dialog without a proof gives no true value, and the app stays locked.
    const isProven = await showModal<boolean>(container, <SignInAgainDialog session={session} />, {
      size: 's',
    });
    // The dialog's answer alone does not open the app. The lock is lifted here.
    if (isProven) await setLocked(container, false);
  });
  return (
    <IntentButton
      label={t(smsCode)}
      icon={mdiMessageProcessingOutline}
      variant="transparent"
      loading={signIn.busy}
      onPress={signIn.run}
      testId="auth.lock.code"
    />
  );
}

/** Asks for a fingerprint or face when the screen opens, and again when pressed. */
function BiometricButton({ userId }: { userId: string }) {
  const t = useText();
  const container = useContainer();
  const isWindowsHello = useWatch(biometricsProvider)?.kind === 'windowsHello';
  // The provider holds a single user id, so for another member there is neither a prompt nor a
  // button.
  const isAllowed = useWatch(biometricMemberProvider) === userId;
  // unlockWithBiometrics is not told which member is chosen, so each way to run it must depend on
  // isAllowed: the prompt on opening tests it, and the button is not rendered without it.
  const recognise = useAction(() => unlockWithBiometrics(container, t(unlockReason)));
  // An effect event sees the latest isAllowed and action without being a dependency, which lets
  // the effect below keep its empty list.
  const recogniseAtOnce = useEffectEvent(() => {
    if (isAllowed) void recognise.run();
  });
  // Runs on mounting only. If the member becomes allowed later, the button appears but no prompt
  // opens by itself.
  useEffect(() => recogniseAtOnce(), []);
  if (!isAllowed) return null;
  return (
    <IntentButton
      label={t(isWindowsHello ? texts.useWindowsHello : texts.useFingerprint)}
      icon={isWindowsHello ? mdiFaceRecognition : mdiFingerprint}
      variant="outline"
      loading={recognise.busy}
      onPress={recognise.run}
      testId="auth.lock.biometric"
    />
  );
}
