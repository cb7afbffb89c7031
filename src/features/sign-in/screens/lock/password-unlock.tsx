/*
 * Takes a member's password and unlocks the app in one of two ways. The signed-in member goes
 * through unlockWithPassword, and another one through takeOver, which is given a callback for the
 * second factor. The callback opens a dialog and hands its login response back to takeOver.
 */
import type { LoginResponse } from '#core/auth/login-response.ts';
import type { SessionUser } from '#core/auth/session.ts';
import { takeOver } from '#core/auth/take-over.ts';
import { passwordLabel } from '#core/auth/texts.ts';
import { unlockWithPassword } from '#core/auth/unlock-with-password.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { Form } from '#core/ui/form/form.tsx';
import { FormMessage } from '#core/ui/form/form-message.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import styles from './password-unlock.module.css';
import { unlock } from './texts.ts';

/** Unlocks the app with a member's password. Another member than the signed-in one takes over. */
export function PasswordUnlock({ user, isSignedIn }: { user: SessionUser; isSignedIn: boolean }) {
  const t = useText();
  const container = useContainer();
  const form = useForm(
    { password: '' },
    {
      // Refuses only an empty password. Whether it is the right one is decided in save.
      check: ({ password }) => ({ password: password ? undefined : fieldRequired }),
      // unlockWithPassword is not told whose password it gets, so isSignedIn may be true only for
      // the member of the current session.
      save: ({ password }) =>
        isSignedIn
          ? unlockWithPassword(container, password)
          : takeOver(container, user, password, (token) => askSecondFactor(container, token)),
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

/**
 * Resolves to undefined if the dialog closes without a response, so takeOver has to handle that
 * case.
 */
async function askSecondFactor(
  container: Container,
  challengeToken: string,
): Promise<LoginResponse | undefined> {
  // Imported here so that the dialog's code is loaded only when a second factor is asked for.
  const { SecondFactorDialog } = await import('../../components/second-factor/second-factor-dialog.tsx');
  const dialog = <SecondFactorDialog challengeToken={challengeToken} />;
  return showModal<LoginResponse>(container, dialog, { size: 's', dismissible: false });
}
