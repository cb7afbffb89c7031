import { passwordScore } from '#core/auth/password-score.ts';
import type { Text } from '#core/l10n/text.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';

export interface NewPassword {
  readonly password: string;
  readonly confirmation: string;
}

/**
 * The errors of a new password and its repetition. `PasswordStrength` explains what is missing in the password itself.
 */
export function newPasswordProblems(
  { password, confirmation }: NewPassword,
  passwordsDiffer: Text,
): Problems<NewPassword> {
  if (passwordScore(password) < 2) return { password: true };
  if (!confirmation) return { confirmation: fieldRequired };
  return confirmation === password ? {} : { confirmation: passwordsDiffer };
}
