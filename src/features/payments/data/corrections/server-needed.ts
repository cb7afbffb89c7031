import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';

const tryOnceOnline = text(
  "Pas de connexion : cette opération s'enregistre directement sur le serveur. Réessayez une fois en ligne.",
  'No connection: this operation is saved straight on the server. Try again once online.',
  'لا يوجد اتصال: تُسجَّل هذه العملية مباشرة على الخادم. أعد المحاولة عند الاتصال.',
);

/** No answer came from the server, which alone can move this money. */
export class ServerNeeded extends ExplainedError {
  override name = 'ServerNeeded';

  constructor() {
    super('ServerNeeded', tryOnceOnline);
  }
}
