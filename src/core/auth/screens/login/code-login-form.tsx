/*
 * Signs a member in by phone number and code, in two steps that share one component. A number that
 * passes the check goes to the server, and the challenge that comes back is kept in state; while
 * it is set, the code step replaces the phone form. A verified code yields a ticket, which
 * `loginWithCode` exchanges for the answer that `finish` handles.
 */
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { useContainer } from '#core/providers/index.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthAction } from '#core/ui/auth/auth-action.tsx';
import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { useCheckedForm } from '#core/ui/form/use-checked-form.ts';
import { authApiProvider, type OtpChallenge } from '../../auth-api.ts';
import { OtpCodeStep } from '../code/otp-code-step.tsx';
import { phoneProblem } from '../phone-problem.ts';
import { getCode, phoneLabel } from '../texts.ts';
import { useFinishSignIn } from './use-finish-sign-in.tsx';

export function CodeLoginForm() {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const finish = useFinishSignIn();
  const [challenge, setChallenge] = useState<OtpChallenge>();
  const form = useCheckedForm(
    { phone: '' },
    {
      check: ({ phone }) => ({ phone: phoneProblem(phone) }),
      // The assertion relies on `phoneProblem` to have stopped any number for which `accountPhone`
      // gives nothing, so the two must agree on what a valid number is.
      submit: async ({ phone }) => setChallenge(await api.requestCode(accountPhone(phone)!, 'login')),
    },
  );
  // The hooks stand above this early return, as React needs them in the same order on every
  // render. Clearing the challenge through `onEdit` brings the phone form back.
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
      <PhoneField {...form.field('phone')} label={t(phoneLabel)} autoComplete="tel" testId="auth.phone" />
      <AuthErrorText text={form.message} />
      <AuthAction>
        <IntentButton
          type="submit"
          size="xl"
          label={t(getCode)}
          loading={form.busy}
          onPress={form.submit}
          testId="auth.login.send_code"
        />
      </AuthAction>
    </>
  );
}
