/*
 * Signs a member in with a phone number and a password. The form runs check on the typed values,
 * and signIn then sends the stored form of the number with the password. A response goes on to
 * finish together with the password; without one, this form takes no further step.
 */
import { signInWithPassword } from '#core/auth/sign-in-with-password.ts';
import { passwordLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { invalidPhone } from '#core/phone/invalid-phone.ts';
import { parsePhone, storedPhone } from '#core/phone/phone.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthAction } from '#core/ui/auth/auth-action.tsx';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { missing } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { AccountPhoneField } from '../../components/account-phone-field.tsx';
import { FormErrorText } from '../../components/form-error-text.tsx';
import { SubmitButton } from '../../components/submit-button.tsx';
import { useFinishSignIn } from '../../components/use-finish-sign-in.tsx';
import { forgotPasswordPath } from '../../paths.ts';
import { signInLabel } from '../../texts.ts';
import styles from './password-login-form.module.css';
import { forgotPassword } from './texts.ts';

export function PasswordLoginForm() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const finish = useFinishSignIn();
  // Both functions are declarations, so they are hoisted and can be passed here before the lines
  // that define them.
  const form = useForm({ phone: '', password: '' }, { check, save: signIn });

  // The assertion on storedPhone relies on check having accepted the number through parsePhone
  // first. Loosening that check could let an undefined number through to the request.
  async function signIn({ phone: typed, password }: Credentials): Promise<void> {
    const response = await signInWithPassword(container, storedPhone(typed)!, password);
    // The response can be absent without an error being thrown, so finish must stay behind this
    // test.
    if (response) await finish(response, password);
  }

  return (
    <>
      <AccountPhoneField {...form.field('phone')} autoFocus />
      <div className={styles.password}>
        <PasswordField {...form.secret('password')} label={t(passwordLabel)} testId="auth.login.password" />
        <IntentButton
          label={t(forgotPassword)}
          variant="transparent"
          onPress={() => void navigator.push(forgotPasswordPath)}
          testId="auth.login.forgot"
        />
      </div>
      <FormErrorText form={form} />
      <AuthAction>
        <SubmitButton label={t(signInLabel)} form={form} testId="auth.login.submit" />
      </AuthAction>
    </>
  );
}

interface Credentials {
  readonly phone: string;
  readonly password: string;
}

function check({ phone, password }: Credentials): Problems<Credentials> {
  // The first problem found wins: an empty phone gets the problem from missing, and text that is
  // filled in but that parsePhone rejects gets invalidPhone. An undefined entry means that the
  // field has no problem.
  return {
    phone: missing(phone) ?? (parsePhone(phone) ? undefined : invalidPhone),
    password: missing(password),
  };
}
