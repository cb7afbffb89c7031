/*
 * Defines errors that end a money action with a translated explanation for the user. One stands
 * for a server that gave no answer, the other for a payment that turned out to be recorded
 * already.
 */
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

const bookedAfterAll = text(
  "Le paiement {number} a bien été enregistré : seule la réponse du serveur s'était perdue. Réessayez uniquement s'il en faut un autre.",
  "Payment {number} was recorded after all: only the server's answer was lost. Try again only if another one is needed.",
  'تم تسجيل الدفعة {number} بالفعل، ولم يُفقد إلا رد الخادم. أعد المحاولة فقط إذا لزمت دفعة أخرى.',
);

/** The same money was about to be moved a second time. */
export class BookedAfterAll extends ExplainedError {
  override name = 'BookedAfterAll';

  constructor(number: string) {
    // The number is passed twice: once for the plain error message and once to fill `{number}` in
    // the translated texts, so the key must match that placeholder.
    super(`BookedAfterAll: ${number}`, bookedAfterAll, { number });
  }
}
