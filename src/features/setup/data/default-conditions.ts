import type { JsonObject } from '#core/data/json.ts';
import { type Language, languages, text } from '#core/l10n/text.ts';

/** The conditions on receipts until the shop writes its own. */
export const defaultConditions = text(
  'Les appareils non récupérés sous 90 jours seront considérés comme abandonnés. Garantie 30 jours sur la réparation effectuée, hors casse et oxydation.',
  'Devices not collected within 90 days are considered abandoned. 30-day warranty on the repair, excluding breakage and oxidation.',
  'تُعتبر الأجهزة التي لم تُستلم خلال 90 يومًا متروكة. ضمان 30 يومًا على الإصلاح المنجز، باستثناء الكسر والرطوبة.',
);

/**
 * The languages in which a shop has written conditions of its own, or wants none. Once there is one, the usual conditions are
 * printed in no other: they would promise something else.
 */
export function languagesOfOwn(conditions: JsonObject): Language[] {
  return languages.filter(
    (language) => language in conditions && conditions[language] !== defaultConditions[language],
  );
}
