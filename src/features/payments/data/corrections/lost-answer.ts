import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';

const bookedAfterAll = text(
  "Le paiement {number} a bien été enregistré : seule la réponse du serveur s'était perdue. Réessayez uniquement s'il en faut un autre.",
  "Payment {number} was recorded after all: only the server's answer was lost. Try again only if another one is needed.",
  'تم تسجيل الدفعة {number} بالفعل، ولم يُفقد إلا رد الخادم. أعد المحاولة فقط إذا لزمت دفعة أخرى.',
);

/** An earlier attempt succeeded, although its answer never arrived. The same money must not move twice. */
export class BookedAfterAll extends ExplainedError {
  override name = 'BookedAfterAll';

  constructor(number: string) {
    super(`BookedAfterAll: ${number}`, bookedAfterAll, { number });
  }
}
