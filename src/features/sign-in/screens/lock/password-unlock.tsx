import { passwordLabel } from '#core/auth/texts.ts';
import { unlockWithPassword } from '#core/auth/unlock-with-password.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import styles from './password-unlock.module.css';
import { unlock } from './texts.ts';

export function PasswordUnlock() {
  const t = useText();
  const container = useContainer();
  const form = useForm(
    { password: '' },
    {
      check: ({ password }) => ({ password: password ? undefined : fieldRequired }),
      save: ({ password }) => unlockWithPassword(container, password),
    },
  );
  return (
    <div className={styles.form}>
      <Form form={form} savesOnEnter>
        <PasswordField
          {...form.secret('password')}
          label={t(passwordLabel)}
          autoFocus
          testId="auth.lock.password"
        />
      </Form>
      <FormMessage form={form} />
      <IntentButton
        label={t(unlock)}
        size="l"
        loading={form.busy}
        onPress={form.submit}
        testId="auth.lock.unlock"
      />
    </div>
  );
}
