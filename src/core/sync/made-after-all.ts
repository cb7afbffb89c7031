/*
 * Provides the error for a creation that had succeeded although its answer was lost, with an
 * explanation in French, English and Arabic that names what was saved.
 */
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { text } from '#core/l10n/text.ts';

const madeAfterAll = text(
  "« {name} » a bien été enregistré : seule la réponse du serveur s'était perdue. Corrigez-le là où il se trouve, et réessayez uniquement s'il en faut un autre.",
  '“{name}” was saved after all: only the answer of the server was lost. Correct it where it is, and try again only if another one is needed.',
  'تم حفظ «{name}» بالفعل، ولم يُفقد إلا رد الخادم. صحّحه في مكانه، وأعد المحاولة فقط إذا لزم واحد آخر.',
);

/** An earlier try has made it, although its answer never arrived. */
export class MadeAfterAll extends ExplainedError {
  override name = 'MadeAfterAll';

  constructor(name: string) {
    // The name is isolated because its script may run against the direction of the sentence around
    // it.
    super('MadeAfterAll', madeAfterAll, { name: inOwnDirection(name) });
  }
}
