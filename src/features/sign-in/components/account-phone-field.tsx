import { phoneLabel } from '#core/auth/texts.ts';
import { useText } from '#core/l10n/language.ts';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';

interface AccountPhoneFieldProps {
  value: string;
  onChange: (phone: string) => void;
  error: string | undefined;
  autoFocus?: boolean;
}

/** The phone number of an account, which the device can fill in automatically. */
export function AccountPhoneField(field: AccountPhoneFieldProps) {
  const t = useText();
  return <PhoneField {...field} label={t(phoneLabel)} autoComplete="tel" testId="auth.phone" />;
}
