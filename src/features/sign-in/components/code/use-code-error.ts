/*
 * Turns the error of a refused code into words for the user. The most precise source wins: the
 * attempts left, then the messages of refused fields, one per line, then the general text for the
 * error.
 */
import { ApiError } from '#core/api/api-error.ts';
import { refusedFields } from '#core/api/refused-fields.ts';
import { wrongCodeAttemptsLeft } from '#core/l10n/counts/sign-in.ts';
import { useText } from '#core/l10n/language.ts';
import { useErrorText } from '#core/l10n/use-error-text.ts';

/** Explains why the server has refused a code. */
export function useCodeError(): (error: unknown) => string | undefined {
  const t = useText();
  const errorText = useErrorText();
  return (error) => {
    if (error === undefined) return undefined;
    // Becomes false or undefined unless the server sent a count, which the number test below sorts
    // out. A count of 0 still passes that test.
    const left = error instanceof ApiError && error.code === 'otp_invalid' && error.body?.meta.attempts_left;
    if (typeof left === 'number') return t(wrongCodeAttemptsLeft, { count: left });
    const refused = refusedFields(error);
    return refused ? [...refused.values()].join('\n') : errorText(error);
  };
}
