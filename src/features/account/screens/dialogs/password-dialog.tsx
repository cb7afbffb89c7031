/*
 * Checks the current secret and the new password typed twice, and has the password changed. The
 * current secret may be a PIN, so a member without a password can set a first one here. Both
 * problems and values go by the field names that the form starts with, which is how the shared
 * secret and password fields find theirs.
 */
import { changePassword } from '#core/auth/change-password.ts';
import { passwordLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { missing } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { newPasswordProblems } from '#features/sign-in/data/index.ts';
import { NewPasswordFields, passwordsNotSame } from '#features/sign-in/index.ts';
import { othersSignedOut } from '../../texts.ts';
import { noSecret, SecretField, useOwnSecret } from './own-secret.tsx';

/** Changes the password. Closes with true once it is changed. */
export function PasswordDialog() {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const secret = useOwnSecret();
  const form = useForm(
    { ...noSecret, password: '', confirmation: '' },
    {
      of: 'own-password',
      // Joins two checks in one record: the current secret under its own key, and what
      // `newPasswordProblems` finds in the new password and its confirmation.
      check: (values) => ({
        [secret]: missing(values[secret]),
        ...newPasswordProblems(values, passwordsNotSame),
      }),
      save: (values) => changePassword(container, values.password, { [secret]: values[secret] }),
      // Passes a plain true and drops what `save` gives, so the opener learns only that the change
      // went through.
      done: () => close(true),
    },
  );
  return (
    <FormDialog
      title={t(passwordLabel)}
      form={form}
      closesAtOnce
      testIds={{ save: 'users.profile.password.save', message: 'users.profile.password.error' }}
    >
      <SecretField
        {...form.secret(secret)}
        secret={secret}
        autoFocus
        testId="users.profile.password.current"
      />
      <NewPasswordFields
        form={form}
        testIds={{ password: 'users.profile.password.new', confirmation: 'users.profile.password.confirm' }}
      />
      <p>{t(othersSignedOut)}</p>
    </FormDialog>
  );
}
