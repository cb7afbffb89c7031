/*
 * Shows two password fields bound to one form, with the strength of the first password between
 * them. The parent owns the form and its checks. Once the form has been checked, a password
 * without any strength is shown as an error too.
 */
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import type { NewPassword } from '../../data/new-password-problems.ts';
import { PasswordStrength } from './password-strength.tsx';
import { confirmNewPassword, newPassword } from './texts.ts';

/**
 * Serves callers that pass no labels of their own.
 */
const usualLabels = { password: newPassword, confirmation: confirmNewPassword };

interface NewPasswordFieldsProps {
  form: FormOf<NewPassword>;
  /**
   * Replaces both labels together. The usual ones apply only if the whole object is left out.
   */
  labels?: { password: Text; confirmation: Text };
  testIds: { password: string; confirmation: string };
}

/** Fields for a new password and its repetition, with its strength. */
export function NewPasswordFields({ form, labels = usualLabels, testIds }: NewPasswordFieldsProps) {
  const t = useText();
  return (
    <>
      <PasswordField
        {...form.secret('password')}
        label={t(labels.password)}
        isNew
        testId={testIds.password}
      />
      <PasswordStrength password={form.values.password} isError={form.isChecked} />
      <PasswordField
        {...form.secret('confirmation')}
        label={t(labels.confirmation)}
        isNew
        testId={testIds.confirmation}
      />
    </>
  );
}
