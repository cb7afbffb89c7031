/*
 * Runs the steps of a password reset and holds what they share. The state picks the step:
 * challenge and ticket show the new password, a challenge alone the code, isByEmail the e-mail
 * step, and otherwise the phone step. Each step reports back through callbacks, and setting or
 * clearing state moves the flow on or back.
 */
import { useState } from 'react';
import type { OtpChallenge } from '#core/auth/auth-api.ts';
import { useText } from '#core/l10n/language.ts';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { OtpCodeStep } from '../../components/code/otp-code-step.tsx';
import { enterCode } from '../../texts.ts';
import { EmailLinkStep } from './email-link-step.tsx';
import { NewPasswordStep } from './new-password-step.tsx';
import { PhoneStep } from './phone-step.tsx';

/** Resets a forgotten password, by a code sent by SMS or a link sent by e-mail. */
export function ForgotPasswordScreen() {
  const t = useText();
  const [phone, setPhone] = useState('');
  const [isByEmail, setByEmail] = useState(false);
  const [challenge, setChallenge] = useState<OtpChallenge>();
  const [ticket, setTicket] = useState<string>();
  const [expired, setExpired] = useState<unknown>();

  // Tested before the challenge alone, because the challenge is kept once the ticket arrives; in
  // the other order the code step would never give way.
  if (challenge && ticket) {
    // Clearing both values returns to the phone step. The phone is kept, so the field is filled in
    // again next to the error.
    const startAgain = (error: unknown) => {
      setExpired(error);
      setTicket(undefined);
      setChallenge(undefined);
    };
    return <NewPasswordStep phone={challenge.phone} ticket={ticket} onExpired={startAgain} />;
  }
  if (challenge) {
    return (
      <AuthLayout title={t(enterCode)} allowBack>
        <OtpCodeStep
          challenge={challenge}
          onVerified={setTicket}
          onNewChallenge={setChallenge}
          onEdit={() => setChallenge(undefined)}
        />
      </AuthLayout>
    );
  }
  if (isByEmail) return <EmailLinkStep initial={phone} onBySms={() => setByEmail(false)} />;
  return (
    <PhoneStep
      initial={phone}
      expired={expired}
      onCodeSent={(typed, sent) => {
        setPhone(typed);
        setExpired(undefined);
        setChallenge(sent);
      }}
      onByEmail={(typed) => {
        setPhone(typed);
        setExpired(undefined);
        setByEmail(true);
      }}
    />
  );
}
