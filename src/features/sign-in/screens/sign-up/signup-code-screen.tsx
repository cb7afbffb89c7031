/*
 * Takes the code for the challenge in the sign-up flow, stores the ticket it earns and opens the
 * account page. A flow that has no challenge leads back to the phone page.
 */
import { useEffect } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { OtpCodeStep } from '../../components/code/otp-code-step.tsx';
import { type SignupFlow, setSignup, signupFlowProvider } from '../../data/signup-flow.ts';
import { signupAccountPath, signupPhonePath } from '../../paths.ts';
import { enterCode } from '../../texts.ts';

export function SignupCodeScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const flow = useWatch(signupFlowProvider);
  const challenge = flow?.challenge;
  // Spreads the current flow first, so that the phone is still there when a ticket or a new
  // challenge is added.
  const add = (told: SignupFlow) => setSignup(container, { ...flow, ...told });
  useEffect(() => {
    if (flow && !challenge) navigator.go(signupPhonePath);
  }, [flow, challenge, navigator]);

  if (!challenge) return null;
  return (
    <AuthLayout title={t(enterCode)} allowBack>
      <OtpCodeStep
        challenge={challenge}
        onVerified={(ticket) => {
          // Stored before the push, because the account page takes the ticket from the flow.
          add({ ticket });
          void navigator.push(signupAccountPath);
        }}
        onNewChallenge={(next) => add({ challenge: next })}
        onEdit={navigator.pop}
      />
    </AuthLayout>
  );
}
