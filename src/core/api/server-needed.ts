import { type Text, text } from '#core/l10n/text.ts';
import { ApiError, isOutOfReach } from './api-error.ts';

const tryOnceOnline = text(
  "Pas de connexion : cette opération s'enregistre directement sur le serveur. Réessayez une fois en ligne.",
  'No connection: this operation is saved straight on the server. Try again once online.',
  'لا يوجد اتصال: تُسجَّل هذه العملية مباشرة على الخادم. أعد المحاولة عند الاتصال.',
);

/** The server did not answer, or cannot be reached. The text says what that means for what the user wanted. */
export class ServerNeeded extends ApiError {
  override name = 'ServerNeeded';

  constructor(words: Text = tryOnceOnline) {
    super('network', 'ServerNeeded', {}, words);
  }
}

/**
 * Turns a missing answer into a `ServerNeeded` with these words.
 *
 *     await api.call({ path }).catch(unanswered(scheduleNeedsServer));
 */
export function unanswered(words?: Text): (error: unknown) => never {
  return (error) => {
    throw isOutOfReach(error) ? new ServerNeeded(words) : error;
  };
}
