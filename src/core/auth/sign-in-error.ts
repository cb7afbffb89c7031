import type { ErrorKey } from '#core/l10n/error-texts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';

/** Why somebody is not let in, where the app knows better than the server. `useErrorText()` puts it into words. */
export class SignInError extends ExplainedError {
  override name = 'SignInError';

  constructor(reason: keyof typeof keys) {
    super(`SignInError(${reason})`, keys[reason]);
  }
}

const keys = {
  wrongPassword: 'errors.invalid_credentials.detail',
  neverSignedInHere: 'errors.client.first_sign_in_offline',
  noPinHere: 'errors.client.no_pin_here',
  switchNeedsServer: 'errors.client.switch_offline',
  tooManyCodes: 'errors.too_many_requests',
} as const satisfies Record<string, ErrorKey>;
