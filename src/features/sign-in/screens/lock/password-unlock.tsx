import { passwordLabel } from '#core/auth/texts.ts';
import { unlockWithPassword } from '#core/auth/unlock-with-password.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/index.ts';
import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { useCheckedForm } from '#core/ui/form/use-checked-form.ts';
import { SubmitButton } from '../../parts/submit-button.tsx';
import styles from './password-unlock.module.css';
import { unlock } from './texts.ts';

/** Opens the app with the password of whoever is signed in. */
export function PasswordUnlock() {
  const t = useText();
  const container = useContainer();
  const form = useCheckedForm(
    { password: '' },
    {
      check: ({ password }) => ({ password: password ? undefined : fieldRequired }),
      submit: ({ password }) => unlockWithPassword(container, password),
    },
  );
  return (
    <form className={styles.form} noValidate onSubmit={(event) => event.preventDefault()}>
      <PasswordField
        {...form.field('password')}
        label={t(passwordLabel)}
        autoFocus
        testId="auth.lock.password"
      />
      <AuthErrorText text={form.message} />
      <SubmitButton label={t(unlock)} form={form} testId="auth.lock.unlock" />
    </form>
  );
}
