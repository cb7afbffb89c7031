import { ApiError } from '#core/api/api-error.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { useText } from '#core/l10n/language.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useContainer } from '#core/providers/index.ts';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { FormErrorText } from '../../components/form-error-text.tsx';
import { PasswordStrength } from '../../components/password/password-strength.tsx';
import { SubmitButton } from '../../components/submit-button.tsx';
import { useFinishSignIn } from '../../components/use-finish-sign-in.tsx';
import { newPasswordProblems } from '../../data/new-password-problems.ts';
import * as texts from './texts.ts';

interface NewPasswordStepProps {
  phone: string;
  /** Proves that the phone is theirs, for a while. */
  ticket: string;
  onExpired: (error: ApiError) => void;
}

export function NewPasswordStep({ phone, ticket, onExpired }: NewPasswordStepProps) {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const finish = useFinishSignIn();
  const form = useForm(
    { password: '', confirmation: '' },
    {
      check: (values) => newPasswordProblems(values, texts.passwordsDiffer),
      async save({ password }) {
        try {
          await finish(await api.resetPassword(ticket, password), password);
        } catch (error) {
          if (error instanceof ApiError && error.code === 'otp_ticket_invalid') onExpired(error);
          throw error;
        }
      },
    },
  );
  const { password } = form.values;
  return (
    <AuthLayout
      title={t(texts.newPasswordTitle)}
      subtitle={t(texts.forAccount, { phone: formatPhone(phone) })}
      allowBack
      actions={<SubmitButton label={t(texts.saveAndSignIn)} form={form} testId="auth.forgot.save" />}
    >
      <PasswordField
        {...form.field('password')}
        label={t(texts.newPasswordTitle)}
        isNew
        testId="auth.forgot.password"
      />
      <PasswordStrength password={password} isError={form.isChecked} />
      <PasswordField
        {...form.field('confirmation')}
        label={t(texts.confirmPassword)}
        isNew
        testId="auth.forgot.confirm"
      />
      <FormErrorText form={form} />
    </AuthLayout>
  );
}
