/*
 * Asks for an e-mail address or a phone number and requests a password reset link for that
 * account. Check and save both read the text through addressIn, so what passes the check is what
 * gets sent. After a successful request the field and its button give way to a status message,
 * while the way back to SMS stays.
 */
import { useState } from 'react';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { isEmail } from '#core/data/is-email.ts';
import { useText } from '#core/l10n/language.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AuthLayout } from '#core/ui/auth/auth-layout.tsx';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { SubmitButton } from '../../components/submit-button.tsx';
import * as texts from './texts.ts';

/** Sends a link to the account's e-mail address. The page never reveals whether an account exists. */
export function EmailLinkStep({ initial, onBySms }: { initial: string; onBySms: () => void }) {
  const t = useText();
  const api = useContainer().read(authApiProvider);
  // Never set back to false here; a new mount of the step is what shows the field again.
  const [isSent, setSent] = useState(false);
  const form = useForm(
    { account: initial },
    {
      // Blank text, spaces included, asks for a value. Text that is neither an e-mail address nor
      // an account phone gets invalidIdentifier.
      check: ({ account }) => ({
        account: account.trim() ? (addressIn(account) ? undefined : texts.invalidIdentifier) : fieldRequired,
      }),
      async save({ account }) {
        // A rejected request skips setSent, so the field stays in place with the typed text and
        // the failure can be shown on it.
        await api.requestPasswordResetLink(addressIn(account)!);
        setSent(true);
      },
    },
  );
  // Kept in a variable because its own error is read again below: a field problem comes first, and
  // otherwise the failure of the form takes its place, as this step has no separate error text.
  const field = form.field('account');
  return (
    <AuthLayout
      title={t(texts.byEmail)}
      subtitle={t(texts.whichAccount)}
      allowBack
      actions={
        !isSent && <SubmitButton label={t(texts.sendLink)} form={form} testId="auth.forgot.email_send" />
      }
      secondary={
        <IntentButton
          label={t(texts.bySmsInstead)}
          variant="transparent"
          onPress={form.busy ? undefined : onBySms}
          testId="auth.forgot.by_sms"
        />
      }
    >
      {isSent ? (
        <p role="status" data-testid="auth.forgot.email_sent">
          {t(texts.linkSent)}
        </p>
      ) : (
        <TextField
          {...field}
          error={field.error ?? form.messages().failure}
          label={t(texts.phoneOrEmail)}
          type="email"
          autoComplete="email"
          dir="ltr"
          testId="auth.forgot.email_identifier"
        />
      )}
    </AuthLayout>
  );
}

/**
 * Tries the trimmed text as an e-mail address first and as a phone number second. The result has
 * one key, email or phone, which tells the request which kind it is; undefined means neither.
 */
function addressIn(typed: string): { email: string } | { phone: string } | undefined {
  const text = typed.trim();
  if (isEmail(text)) return { email: text };
  const phone = accountPhone(text);
  return phone ? { phone } : undefined;
}
