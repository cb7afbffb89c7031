/*
 * Asks for the temporary password, the new one and its confirmation, and hands the first two to
 * `changePassword` once the checks pass. The form state drives the page: its values feed the
 * strength display, its message the error line, and its busy flag decides whether the member can
 * sign out instead.
 */
import { useText } from '#core/l10n/language.ts';
import { save } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/index.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { useCheckedForm } from '#core/ui/form/use-checked-form.ts';
import { changePassword } from '../../change-password.ts';
import { signOutOfDevice } from '../../sign-out.ts';
import { SubmitButton } from '../submit-button.tsx';
import { signOutLabel } from '../texts.ts';
import { newPasswordProblems } from './new-password-problems.ts';
import { PasswordStrength } from './password-strength.tsx';
import * as texts from './texts.ts';

/** Holds a member whose manager gave them a password until they have chosen their own. */
export function ChangePasswordScreen() {
  const t = useText();
  const container = useContainer();
  const signOut = useAction(() => signOutOfDevice(container));
  const form = useCheckedForm(
    { current_password: '', password: '', confirmation: '' },
    {
      // The temporary password is checked here for being empty, not for being right. The problems
      // of the new password are spread in last, so a `current_password` key among them would
      // replace this result.
      check: (values) => ({
        current_password: values.current_password ? undefined : fieldRequired,
        ...newPasswordProblems(values, texts.passwordsNotSame),
      }),
      // The confirmation stays behind: it serves the comparison in `check` and is not part of the
      // change.
      submit: ({ password, current_password }) => changePassword(container, password, { current_password }),
    },
  );
  // While the form is busy, the sign-out button gets no handler, so the member can't end the
  // session from here between sending the new password and its answer.
  return (
    <AuthLayout
      title={t(texts.choosePassword)}
      subtitle={t(texts.managerGaveOne)}
      actions={<SubmitButton label={t(save)} form={form} testId="auth.password_change.save" />}
      secondary={
        <IntentButton
          label={t(signOutLabel)}
          variant="transparent"
          onPress={form.busy ? undefined : signOut.run}
          testId="auth.password_change.sign_out"
        />
      }
    >
      <PasswordField
        {...form.field('current_password')}
        label={t(texts.temporaryPassword)}
        testId="auth.password_change.current"
      />
      <PasswordField
        {...form.field('password')}
        label={t(texts.newPassword)}
        isNew
        testId="auth.password_change.new"
      />
      <PasswordStrength password={form.values.password} isError={form.isChecked} />
      <PasswordField
        {...form.field('confirmation')}
        label={t(texts.confirmNewPassword)}
        isNew
        testId="auth.password_change.confirm"
      />
      <AuthErrorText text={form.message} />
    </AuthLayout>
  );
}
