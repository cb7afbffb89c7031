import type { ErrorKey } from '#core/l10n/error-texts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';

/** Why a sign-in failed, where the app can say more than the server. `useErrorText()` puts it into words. */
export class SignInError extends ExplainedError {
  override name = 'SignInError';

  constructor(reason: keyof typeof keys) {
    super(`SignInError(${reason})`, keys[reason]);
  }
}

/** Too many codes were requested. Says how long to wait, in milliseconds, if the server names a time. */
export class TooManyCodes extends ExplainedError {
  override name = 'TooManyCodes';

  constructor(wait?: number) {
    const minutes = Math.ceil((wait ?? 0) / 60_000);
    super(`TooManyCodes(${minutes})`, minutes > 0 ? tryAgainIn : 'errors.too_many_requests', { minutes });
  }
}

const tryAgainIn = text(
  'Trop de demandes. Réessayez dans {minutes} min.',
  'Too many requests. Try again in {minutes} min.',
  'طلبات كثيرة. حاول مجددًا بعد {minutes} د.',
);

const keys = {
  wrongCredentials: 'errors.invalid_credentials.detail',
  /** For forms that ask for nothing but the password. */
  wrongPassword: 'errors.client.wrong_password',
  neverSignedInHere: 'errors.client.first_sign_in_offline',
  noPinHere: 'errors.client.no_pin_here',
  switchNeedsServer: 'errors.client.switch_offline',
} as const satisfies Record<string, ErrorKey>;
