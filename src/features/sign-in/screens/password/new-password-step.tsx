/*
 * Sets a new password with the ticket earned by the SMS code, then signs the member in with the
 * response. A ticket that the server no longer accepts is reported to the parent, which can
 * restart the flow; other errors stay with the form.
 */
import { ApiError } from '#core/api/api-error.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { useText } from '#core/l10n/language.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useContainer } from '#core/providers/react.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { FormErrorText } from '../../components/form-error-text.tsx';
import { NewPasswordFields } from '../../components/password/new-password-fields.tsx';
import { SubmitButton } from '../../components/submit-button.tsx';
import { useFinishSignIn } from '../../components/use-finish-sign-in.tsx';
import { newPasswordProblems } from '../../data/new-password-problems.ts';
import * as texts from './texts.ts';

interface NewPasswordStepProps {
  phone: string;
  /** Proves the phone number for a limited time. */
  ticket: string;
  /**
   * Called when the ticket is refused; the caller is expected to leave this step, as trying again
   * with the same ticket can't help.
   */
  onExpired: (error: ApiError) => void;
}

export function NewPasswordStep({ phone, ticket, onExpired }: NewPasswordStepProps) {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  const finish = useFinishSignIn();
  const form = useForm(
    { password: '', confirmation: '' },
    {
      // The confirmation is compared here and not sent with the reset.
      check: (values) => newPasswordProblems(values, texts.passwordsDiffer),
      async save({ password }) {
        try {
          await finish(await api.resetPassword(ticket, password), password);
        } catch (error) {
          // The code singles out a refused ticket from other API errors, which leave the member on
          // this step to try again. The error is thrown again in both cases, so that the form sees
          // a failed save and not a successful one.
          if (error instanceof ApiError && error.code === 'otp_ticket_invalid') onExpired(error);
          throw error;
        }
      },
    },
  );
  return (
    <AuthLayout
      title={t(texts.newPasswordTitle)}
      subtitle={t(texts.forAccount, { phone: formatPhone(phone) })}
      allowBack
      actions={<SubmitButton label={t(texts.saveAndSignIn)} form={form} testId="auth.forgot.save" />}
    >
      <NewPasswordFields
        form={form}
        labels={{ password: texts.newPasswordTitle, confirmation: texts.confirmPassword }}
        testIds={{ password: 'auth.forgot.password', confirmation: 'auth.forgot.confirm' }}
      />
      <FormErrorText form={form} />
    </AuthLayout>
  );
}
