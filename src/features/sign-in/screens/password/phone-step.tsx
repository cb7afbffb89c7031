/*
 * Asks for the phone number to which a reset code is sent, and offers the e-mail route where the
 * server supports it. The parent owns the flow: it supplies the starting text and any error from
 * an expired attempt, and receives the typed text with the new challenge or with the switch to
 * e-mail.
 */
import { mdiEmailOutline } from '@mdi/js';
import { authApiProvider, type OtpChallenge } from '#core/auth/auth-api.ts';
import { useText } from '#core/l10n/language.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { live } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthErrorText } from '#core/ui/auth/auth-error-text.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { AccountPhoneField } from '../../components/account-phone-field.tsx';
import { FormErrorText } from '../../components/form-error-text.tsx';
import { SubmitButton } from '../../components/submit-button.tsx';
import { phoneProblem } from '../../data/phone-problem.ts';
import { getCode } from '../../texts.ts';
import { byCode, byEmail, forgotTitle } from './texts.ts';

/**
 * Asks the API which reset channels it supports. A provider of its own lets the answer be watched
 * here and overridden elsewhere.
 */
export const passwordResetChannelsProvider = live('passwordResetChannels', (ref) =>
  ref.watch(authApiProvider).passwordResetChannels(),
);

interface PhoneStepProps {
  initial: string;
  /** The error that brought the user back to this step, after the proof of their number had expired. */
  expired: unknown;
  /**
   * Gets the text as typed, not the parsed number, so the parent can put it back in the field
   * unchanged.
   */
  onCodeSent: (typed: string, challenge: OtpChallenge) => void;
  /**
   * The text is passed on without a check, so it may be empty or incomplete.
   */
  onByEmail: (typed: string) => void;
}

export function PhoneStep({ initial, expired, onCodeSent, onByEmail }: PhoneStepProps) {
  const t = useText();
  const errorText = useErrorText();
  const api = useContainer().read(authApiProvider);
  // There may be no data, for instance before the answer has arrived. The e-mail button then stays
  // out, and the SMS route works without it.
  const channels = useWatch(passwordResetChannelsProvider).data;
  const form = useForm(
    { phone: initial },
    {
      // Guards the assertion on accountPhone in save below: a number must pass here before a code
      // is requested for it.
      check: ({ phone }) => ({ phone: phoneProblem(phone) }),
      save: async ({ phone }) =>
        onCodeSent(phone, await api.requestCode(accountPhone(phone)!, 'password_reset')),
    },
  );
  // The expired error shows while form.tries is 0, so it makes way for the result of a new
  // attempt. A fresh mount of the step starts with a new form.
  return (
    <AuthLayout
      title={t(forgotTitle)}
      subtitle={t(byCode)}
      allowBack
      actions={<SubmitButton label={t(getCode)} form={form} testId="auth.forgot.send" />}
      secondary={
        channels?.has('email') && (
          <IntentButton
            label={t(byEmail)}
            icon={mdiEmailOutline}
            variant="outline"
            onPress={form.busy ? undefined : () => onByEmail(form.values.phone)}
            testId="auth.forgot.email"
          />
        )
      }
    >
      <AccountPhoneField {...form.field('phone')} autoFocus />
      <FormErrorText form={form} />
      {expired !== undefined && form.tries === 0 && <AuthErrorText text={errorText(expired)} />}
    </AuthLayout>
  );
}
