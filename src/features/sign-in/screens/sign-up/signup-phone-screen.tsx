/*
 * Asks for the phone number and the acceptance of the terms, then starts the sign-up flow with
 * them checked. If the sign-up needs a code, saving requests one and opens the code page with the
 * challenge; otherwise it goes straight to the account page. The later pages depend on the phone
 * stored here.
 */
import { mdiOpenInNew } from '@mdi/js';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { appConfigProvider } from '#core/config/app-config.ts';
import { openUrlProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { goOn } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { Row } from '#core/ui/layout/stack.tsx';
import { AccountPhoneField } from '../../components/account-phone-field.tsx';
import { SubmitButton } from '../../components/submit-button.tsx';
import { phoneProblem } from '../../data/phone-problem.ts';
import { setSignup, signupNeedsCodeProvider } from '../../data/signup-flow.ts';
import { loginPath, signupAccountPath, signupCodePath } from '../../paths.ts';
import { getCode } from '../../texts.ts';
import { SignupError } from './signup-error.tsx';
import * as texts from './texts.ts';

/** The first page of the sign-up, which asks for the owner's phone number. */
export function SignupPhoneScreen() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  // Changes the whole page: the subtitle, the label of the button and the path that save takes.
  const needsCode = useWatch(signupNeedsCodeProvider);
  const { termsPage } = container.read(appConfigProvider);
  const form = useForm(
    { phone: '', terms: false },
    {
      // Both fields are checked in one go, so a bad number and an unticked box are reported
      // together.
      check: ({ phone, terms }) => ({
        phone: phoneProblem(phone),
        terms: terms ? undefined : texts.termsNotAccepted,
      }),
      async save(typed) {
        // The `!` rests on the check above: phoneProblem has to report every text for which
        // accountPhone has no answer.
        const phone = accountPhone(typed.phone)!;
        // Without a code there is neither challenge nor ticket, so the account page will register
        // with the bare phone.
        if (!needsCode) {
          setSignup(container, { phone });
          return void navigator.push(signupAccountPath);
        }
        // If the request fails, it throws before the flow is changed or a page is opened, and the
        // user can try again from here.
        const challenge = await container.read(authApiProvider).requestCode(phone, 'signup');
        // Set before the push, because the code page returns here when the flow has no challenge.
        setSignup(container, { phone, challenge });
        void navigator.push(signupCodePath);
      },
    },
  );
  const signIn = () => navigator.go(loginPath);
  return (
    <AuthLayout
      title={t(texts.phoneTitle)}
      subtitle={needsCode ? t(texts.weWillText) : undefined}
      allowBack
      actions={
        <SubmitButton label={t(needsCode ? getCode : goOn)} form={form} testId="auth.signup.phone.submit" />
      }
      secondary={<IntentButton label={t(texts.haveAccount)} variant="transparent" onPress={signIn} />}
    >
      <AccountPhoneField {...form.field('phone')} autoFocus />
      <Checkbox {...form.box('terms')} label={t(texts.acceptTerms)} testId="auth.signup.terms" />
      {termsPage && (
        <Row>
          <IntentButton
            label={t(texts.readTerms)}
            icon={mdiOpenInNew}
            variant="transparent"
            onPress={() => container.read(openUrlProvider)(termsPage)}
            testId="auth.signup.read_terms"
          />
        </Row>
      )}
      <SignupError form={form} />
    </AuthLayout>
  );
}
