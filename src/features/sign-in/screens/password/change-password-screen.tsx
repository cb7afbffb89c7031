/*
 * Replaces a temporary password with one of the member's own. The form checks the three fields,
 * then sends the new password along with the current one through changePassword. Signing out is
 * the other way off the page, run as a separate action with its own busy state. Nothing here
 * navigates after a save, so what follows depends on the state that changePassword leaves behind.
 */
import { changePassword } from '#core/auth/change-password.ts';
import { signOutOfDevice } from '#core/auth/sign-out.ts';
import { signOutLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { missing } from '#core/ui/form/checks.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { FormErrorText } from '../../components/form-error-text.tsx';
import { NewPasswordFields } from '../../components/password/new-password-fields.tsx';
import { passwordsNotSame } from '../../components/password/texts.ts';
import { SubmitButton } from '../../components/submit-button.tsx';
import { newPasswordProblems } from '../../data/new-password-problems.ts';
import * as texts from './texts.ts';

/** Members with a password that a manager has set must choose their own before they can continue. */
export function ChangePasswordScreen() {
  const t = useText();
  const container = useContainer();
  // Kept apart from the form, so that signing out neither runs the field checks nor counts as a
  // save. The button has no onPress while the form is busy, so a sign-out can't be started in the
  // middle of a password change.
  const signOut = useAction(() => signOutOfDevice(container));
  const form = useForm(
    { current_password: '', password: '', confirmation: '' },
    {
      // The problems of the new password and its confirmation are spread in last, so a
      // current_password key among them would replace the check made here.
      check: (values) => ({
        current_password: missing(values.current_password),
        ...newPasswordProblems(values, passwordsNotSame),
      }),
      // The confirmation is left out: it serves the check and isn't sent.
      save: ({ password, current_password }) => changePassword(container, password, { current_password }),
    },
  );
  return (
    <AuthLayout
      title={t(texts.choosePassword)}
      subtitle={t(texts.managerGaveOne)}
      actions={<SubmitButton label={t(save)} form={form} testId="auth.password_change.save" />}
      secondary={
        <IntentButton
          label={t(signOutLabel)}
          variant="transparent"
          loading={signOut.busy}
          onPress={form.busy ? undefined : signOut.run}
          testId="auth.password_change.sign_out"
        />
      }
    >
      <PasswordField
        {...form.secret('current_password')}
        label={t(texts.temporaryPassword)}
        testId="auth.password_change.current"
      />
      <NewPasswordFields
        form={form}
        testIds={{ password: 'auth.password_change.new', confirmation: 'auth.password_change.confirm' }}
      />
      <FormErrorText form={form} />
    </AuthLayout>
  );
}
