/*
 * Collects a PIN of 4 to 6 digits, has unlockWithPin check it and shows one message about the
 * outcome. PinKeys only reports what was pressed, while the length, the form and the messages are
 * handled here. Typing clears the previous outcome, and during a lock the countdown keeps the keys
 * disabled.
 */
import { useState } from 'react';
import type { DeviceUser } from '#core/auth/device-user.ts';
import { type PinResult, pinHold } from '#core/auth/pin-check.ts';
import { pinForm } from '#core/auth/texts.ts';
import { unlockWithPin } from '#core/auth/unlock.ts';
import { wrongPinAttemptsLeft } from '#core/l10n/counts/sign-in.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { deviceClockProvider } from '#core/time/clock.ts';
import { Spinner } from '#core/ui/actions/spinner.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { useCountdown } from '#core/ui/timers/use-countdown.ts';
import { PinKeys } from './pin-keys.tsx';
import styles from './pin-pad.module.css';
import * as texts from './texts.ts';

/** One dot for each digit of the longest PIN. */
const dots = [1, 2, 3, 4, 5, 6];

interface PinPadProps {
  member: DeviceUser;
  /**
   * Called only for an accepted PIN. UnlockMember leaves it out.
   */
  onAccepted?: () => void;
}

/** Unlocks the app with a member's PIN. */
export function PinPad({ member, onAccepted }: PinPadProps) {
  const t = useText();
  const container = useContainer();
  const [pin, setPin] = useState('');
  const [isMalformed, setMalformed] = useState(false);
  // Begins with a hold that is already in force, so closing and reopening the pad does not hide
  // it.
  const [result, setResult] = useState<PinResult | undefined>(() =>
    pinHold(member, container.read(deviceClockProvider)()),
  );
  // The result can also be a plain string such as off, and the in operator throws on a string,
  // hence the typeof test first.
  const wait = useCountdown(
    typeof result === 'object' && 'lockedUntil' in result ? result.lockedUntil : undefined,
  );
  const answer = (checked: PinResult) => {
    setResult(checked);
    if (checked === 'accepted') onAccepted?.();
  };
  const unlock = useAction((typed: string) => unlockWithPin(container, member.user.id, typed), answer, {
    showsError: true,
  });

  const type = (next: string) => {
    // Further digits are dropped: 1234567 becomes 123456.
    setPin(next.slice(0, dots.length));
    setMalformed(false);
    setResult(undefined);
  };
  const submit = () => {
    // The next PIN can be typed meanwhile.
    if (unlock.isRunning()) return;
    // A PIN such as 123 stops here and never reaches unlockWithPin, so it cannot use up an
    // attempt.
    if (!/^\d{4,6}$/.test(pin)) return setMalformed(true);
    // Empties the dots at once. The variable pin keeps its value until the next render, so the
    // line below still sends what was typed.
    type('');
    void unlock.run(pin);
  };

  // Compared with undefined further down, as 0 attempts left is a valid number that must be shown.
  const refusal = typeof result === 'object' && 'attemptsLeft' in result ? result.attemptsLeft : undefined;
  // The first match wins. The text about waiting goes away when the countdown reaches 0, although
  // the result is still set, and the action's own message goes away with the first digit of the
  // next PIN.
  const message =
    (isMalformed && t(pinForm)) ||
    (wait > 0 && t(texts.tryAgainIn, { seconds: wait })) ||
    (result === 'off' && t(member.user.hasPassword ? texts.pinOff : texts.pinOffWithoutPassword)) ||
    (refusal !== undefined && t(wrongPinAttemptsLeft, { count: refusal })) ||
    (!pin && unlock.message);

  return (
    <>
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
        {unlock.busy ? (
          <Spinner size={24} />
        ) : (
          message && (
            <p role="alert" data-testid="auth.lock.error">
              {message}
            </p>
          )
        )}
      </div>
      <PinKeys pin={pin} onChange={type} onSubmit={submit} disabled={wait > 0} />
    </>
  );
}
