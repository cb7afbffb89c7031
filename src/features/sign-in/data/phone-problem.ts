import { invalidMobile } from '#core/auth/texts.ts';
import type { Text } from '#core/l10n/text.ts';
import { accountPhone } from '#core/phone/account-phone.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';

/** Why no code can be sent to this phone number. */
export function phoneProblem(typed: string): Text | undefined {
  if (!typed.trim()) return fieldRequired;
  return accountPhone(typed) ? undefined : invalidMobile;
}
