/*
 * Signs a member in with a phone number and a one-time code. The form turns the typed number into
 * a challenge, and while one is held in state the code step takes the place of the phone field.
 * The ticket from that step is exchanged for a login response, which goes to finish. Editing the
 * number clears the challenge and so brings the phone form back.
 */
import { useState } from 'react';
import { authApiProvider, type OtpChallenge } from '#core/auth/auth-api.ts';
import { useText } from '#core/l10n/language.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { useContainer } from '#core/providers/react.tsx';
import { AuthAction } from '#core/ui/auth/auth-action.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { AccountPhoneField } from '../../components/account-phone-field.tsx';
import { OtpCodeStep } from '../../components/code/otp-code-step.tsx';
import { FormErrorText } from '../../components/form-error-text.tsx';
import { SubmitButton } from '../../components/submit-button.tsx';
import { useFinishSignIn } from '../../components/use-finish-sign-in.tsx';
import { phoneProblem } from '../../data/phone-problem.ts';
import { getCode } from '../../texts.ts';

export function CodeLoginForm() {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const finish = useFinishSignIn();
  const [challenge, setChallenge] = useState<OtpChallenge>();
  const form = useForm(
    { phone: '' },
    {
      check: ({ phone }) => ({ phone: phoneProblem(phone) }),
      // The assertion depends on check having refused a number that accountPhone can't read, so
      // the two must agree on what is valid.
      save: async ({ phone }) => setChallenge(await api.requestCode(accountPhone(phone)!, 'login')),
    },
  );
  if (challenge) {
    return (
      <OtpCodeStep
        challenge={challenge}
        onVerified={async (ticket) => finish(await api.loginWithCode(ticket))}
        onNewChallenge={setChallenge}
        onEdit={() => setChallenge(undefined)}
      />
    );
  }
  return (
    <>
      <AccountPhoneField {...form.field('phone')} />
      <FormErrorText form={form} />
      <AuthAction>
        <SubmitButton label={t(getCode)} form={form} testId="auth.login.send_code" />
      </AuthAction>
    </>
  );
}
