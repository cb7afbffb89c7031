import { mdiAccountGroupOutline, mdiFaceRecognition, mdiFingerprint } from '@mdi/js';
import { useEffect, useEffectEvent, useState } from 'react';
import { biometricMemberProvider, unlockWithBiometrics } from '#core/auth/biometric-unlock.ts';
import type { DeviceUser } from '#core/auth/device-user.ts';
import { MemberAvatar } from '#core/auth/member-avatar.tsx';
import { type PinResult, pinHold } from '#core/auth/pin-check.ts';
import { pinForm, switchUser, unlockReason } from '#core/auth/texts.ts';
import { unlockWithPin } from '#core/auth/unlock.ts';
import { biometricsProvider } from '#core/device/capabilities.ts';
import { wrongPinAttemptsLeft } from '#core/l10n/counts/sign-in.ts';
import { useErrorText } from '#core/l10n/error-text.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { useCountdown } from '#core/ui/timers/use-countdown.ts';
import { PinKeys } from './pin-keys.tsx';
import styles from './pin-pad.module.css';
import * as texts from './texts.ts';

interface PinPadProps {
  member: DeviceUser;
  /** Goes back to the choice of members, where there are several. */
  onSwitchUser: (() => void) | undefined;
}

/** As many as the longest PIN has digits. */
const dots = [1, 2, 3, 4, 5, 6];

/** Opens the app with the PIN of one member, or with their finger or face. */
export function PinPad({ member, onSwitchUser }: PinPadProps) {
  const t = useText();
  const errorText = useErrorText();
  const container = useContainer();
  const biometrics = useWatch(biometricsProvider);
  const mayUseBiometrics = useWatch(biometricMemberProvider) === member.user.id;
  const [pin, setPin] = useState('');
  const [isMalformed, setMalformed] = useState(false);
  const [result, setResult] = useState<PinResult | undefined>(() =>
    pinHold(member, container.read(clockProvider)()),
  );
  const wait = useCountdown(
    typeof result === 'object' && 'lockedUntil' in result ? result.lockedUntil : undefined,
  );
  const unlock = useAction((typed: string) => unlockWithPin(container, member.user.id, typed), setResult, {
    showsError: true,
  });
  const recognise = useAction(() => unlockWithBiometrics(container, t(unlockReason)));
  const busy = unlock.busy || recognise.busy;

  const type = (next: string) => {
    setPin(next.slice(0, dots.length));
    setMalformed(false);
    setResult(undefined);
  };
  const submit = () => {
    if (!/^\d{4,6}$/.test(pin)) return setMalformed(true);
    type('');
    void unlock.run(pin);
  };

  const recogniseAtOnce = useEffectEvent(() => {
    if (mayUseBiometrics) void recognise.run();
  });
  useEffect(() => recogniseAtOnce(), []);

  const refusal = typeof result === 'object' && 'attemptsLeft' in result ? result.attemptsLeft : undefined;
  const message =
    (isMalformed && t(pinForm)) ||
    (wait > 0 && t(texts.tryAgainIn, { seconds: wait })) ||
    (result === 'off' && t(texts.pinOff)) ||
    (refusal !== undefined && t(wrongPinAttemptsLeft, { count: refusal })) ||
    (!pin && unlock.error !== undefined && errorText(unlock.error));

  return (
    <>
      <div className={styles.member}>
        <MemberAvatar name={member.user.name} radius={36} />
        <h2 className={styles.name}>
          <UserText lines={2}>{member.user.name}</UserText>
        </h2>
        <p>{t(texts.enterPin)}</p>
      </div>
      <div
        className={styles.dots}
        role="img"
        aria-label={`${pin.length}/${dots.length}`}
        data-testid="auth.lock.dots"
      >
        {dots.map((place) => (
          <span key={place} className={place <= pin.length ? styles.typed : styles.dot} />
        ))}
      </div>
      <div className={styles.message}>
        {busy ? (
          <Spinner size={24} />
        ) : (
          message && (
            <p role="alert" data-testid="auth.lock.error">
              {message}
            </p>
          )
        )}
      </div>
      <PinKeys pin={pin} onChange={type} onSubmit={submit} disabled={busy || wait > 0} />
      {(mayUseBiometrics || onSwitchUser) && (
        <div className={styles.others}>
          {mayUseBiometrics && (
            <IntentButton
              label={t(biometrics?.kind === 'windowsHello' ? texts.useWindowsHello : texts.useFingerprint)}
              icon={biometrics?.kind === 'windowsHello' ? mdiFaceRecognition : mdiFingerprint}
              variant="outline"
              onPress={busy ? undefined : recognise.run}
              testId="auth.lock.biometric"
            />
          )}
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
      )}
    </>
  );
}
