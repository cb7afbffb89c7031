import { useRef, useState } from 'react';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { authApiProvider, type OtpChallenge } from '#core/auth/auth-api.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { edit } from '#core/l10n/messages.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { AuthAction } from '#core/ui/auth/auth-action.tsx';
import { useCountdown } from '#core/ui/timers/use-countdown.ts';
import { codeLabel } from '../../texts.ts';
import { DigitsField } from './digits-field.tsx';
import styles from './otp-code-step.module.css';
import * as texts from './texts.ts';
import { useCodeError } from './use-code-error.ts';

interface OtpCodeStepProps {
  challenge: OtpChallenge;
  /** Gets the ticket that proves the phone number. If it throws, the error is shown here. */
  onVerified: (ticket: string) => unknown;
  /** Called when a new code was sent. */
  onNewChallenge: (challenge: OtpChallenge) => void;
  /** Called when the user wants to correct the number. */
  onEdit: () => void;
}

/**
 * Asks for the code that was sent by SMS.
 *
 *     <OtpCodeStep challenge={challenge} onVerified={setTicket} onNewChallenge={setChallenge} onEdit={startAgain} />
 */
export function OtpCodeStep({ challenge, onVerified, onNewChallenge, onEdit }: OtpCodeStepProps) {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const codeError = useCodeError();
  const [code, setCode] = useState('');
  const [isIncomplete, setIncomplete] = useState(false);
  /** Whether the code has expired or was mistyped too often, so that a new one is needed. */
  const [isBlocked, setBlocked] = useState(false);
  /**
   * The ticket for the current code. It is kept because a code only works once, while the next step may have to be
   * repeated.
   */
  const proof = useRef<string>(undefined);
  const wait = useCountdown(challenge.resendAt);
  const call = useAction((work: () => Promise<unknown>) => work(), undefined, { showsError: true });

  const verify = (typed: string) =>
    call.run(async () => {
      try {
        proof.current ??= await api.verifyCode(challenge, typed);
        await onVerified(proof.current);
        setCode('');
      } catch (error) {
        // Without an answer, the same code can be sent again.
        if (!isOutOfReach(error)) setCode('');
        setBlocked(
          error instanceof ApiError && ['otp_expired', 'otp_attempts_exceeded'].includes(error.code),
        );
        throw error;
      }
    });
  const resend = () =>
    call.run(async () => {
      onNewChallenge(await api.requestCode(challenge.phone, challenge.purpose));
      setBlocked(false);
      setCode('');
    });
  const type = (typed: string) => {
    if (call.isRunning()) return;
    setCode(typed);
    proof.current = undefined;
    setIncomplete(false);
    if (typed.length === challenge.length) void verify(typed);
  };
  const submit = () => (code.length === challenge.length ? verify(code) : setIncomplete(true));

  const incomplete =
    challenge.length === 6 ? t(texts.sixDigits) : t(texts.allDigits, { n: challenge.length });
  return (
    <>
      <p className={styles.line}>
        {t(texts.codeSentTo, { phone: formatPhone(challenge.phone) })}
        <IntentButton label={t(edit)} variant="transparent" onPress={onEdit} />
      </p>
      <DigitsField
        label={t(codeLabel)}
        value={code}
        onChange={type}
        length={challenge.length}
        error={
          isIncomplete ? incomplete : code && !isOutOfReach(call.error) ? undefined : codeError(call.error)
        }
        // Read-only instead of disabled, to keep the focus for another attempt.
        readOnly={call.busy}
        disabled={isBlocked}
        autoComplete="one-time-code"
        autoFocus
        testId="auth.otp"
      />
      <p className={styles.line}>
        {wait > 0 ? (
          t(texts.resendIn, { time: isolate(minutesAndSeconds(wait)) })
        ) : (
          <IntentButton
            label={t(isBlocked ? texts.sendNewCode : texts.resendBySms)}
            variant="transparent"
            onPress={call.busy ? undefined : resend}
            testId="auth.otp.resend"
          />
        )}
      </p>
      <AuthAction>
        <IntentButton
          type={isBlocked ? 'button' : 'submit'}
          size="xl"
          label={t(texts.verify)}
          loading={call.busy}
          onPress={isBlocked ? undefined : submit}
          testId="auth.otp.verify"
        />
      </AuthAction>
    </>
  );
}

function minutesAndSeconds(seconds: number): string {
  const shown = Math.min(seconds, 3600);
  return `${Math.floor(shown / 60)}:${String(shown % 60).padStart(2, '0')}`;
}
