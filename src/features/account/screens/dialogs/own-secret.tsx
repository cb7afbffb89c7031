import { currentSessionProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { PasswordField } from '#core/ui/fields/password-field.tsx';
import type { SecretInForm } from '#core/ui/form/form-fields.ts';
import { DigitsField } from '#features/sign-in/index.ts';
import * as texts from './texts.ts';

type Secret = 'current_password' | 'current_pin';

/** Which secret the member has to type to prove who they are: their password, or their PIN if they have no password. */
export function useOwnSecret(): Secret {
  const hasPassword = useWatch(currentSessionProvider)?.user.hasPassword ?? true;
  return hasPassword ? 'current_password' : 'current_pin';
}

/** Contains both fields, so that one form works for either. */
export const noSecret: Readonly<Record<Secret, string>> = { current_password: '', current_pin: '' };

interface SecretFieldProps extends SecretInForm {
  secret: Secret;
  required?: boolean;
  autoFocus?: boolean;
  testId: string;
}

export function SecretField({ secret, ...field }: SecretFieldProps) {
  const t = useText();
  return secret === 'current_password' ? (
    <PasswordField {...field} label={t(texts.currentPassword)} />
  ) : (
    <DigitsField {...field} label={t(texts.currentPin)} length={6} />
  );
}
