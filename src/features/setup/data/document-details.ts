/*
 * Translates between the stored answers of the set-up and the fields of the documents form.
 * `typedDocuments` fills the form, `checkDocuments` finds problems in it, and `documentData`
 * builds the answers to save. The last one needs the stored answers again, to keep what the form
 * does not show. Reading and saving must use the same language, since the form holds the
 * conditions in that one only.
 */
import type { JsonObject } from '#core/data/json.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import type { Language } from '#core/l10n/text.ts';
import { type Currency, currencyOf } from '#core/money/currency.ts';
import { tooLong } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import * as texts from '../texts.ts';
import { defaultConditions, languagesOfOwn } from './default-conditions.ts';

/** The currency, taxes, registration numbers and conditions for the shop's documents. */
export interface DocumentDetails {
  readonly currency: Currency;
  readonly taxed: boolean;
  readonly nif: string;
  readonly nis: string;
  readonly rc: string;
  readonly ai: string;
  /**
   * The text in one language only. Empty means that none are to be printed in it.
   */
  readonly conditions: string;
  readonly bilingual: boolean;
}

const bilingualLocale = 'bilingual_fr_ar';
const conditionsKey = 'documents.receipt.conditions_text';

/**
 * Only a real `true` locks the currency; a missing value or the text 'true' does not.
 */
export const isCurrencyLocked = (stored: JsonObject) => stored.currency_locked === true;

export function typedDocuments(stored: JsonObject, language: Language): DocumentDetails {
  const typed = (key: string) => textOf(stored[key]) ?? '';
  const conditions = objectOf(stored[conditionsKey]);
  // With nothing stored, the form starts with the usual conditions. With { en: 'Thirty days' }
  // stored, French starts empty, because the shop then has conditions of its own.
  const usual = languagesOfOwn(conditions).length > 0 ? '' : defaultConditions[language];
  return {
    currency: currencyOf(textOf(stored.currency)),
    taxed: stored['tax.enabled'] === true,
    nif: typed('shop.nif'),
    nis: typed('shop.nis'),
    rc: typed('shop.rc'),
    ai: typed('shop.ai'),
    // An empty text means that the shop wants no conditions.
    conditions: language in conditions ? (textOf(conditions[language]) ?? '') : usual,
    bilingual: stored['documents.locale'] === bilingualLocale,
  };
}

export function checkDocuments({ nif, nis, rc, ai }: DocumentDetails): Problems<DocumentDetails> {
  // Trimmed and put in capitals for the test only, so '16/00-0123456 a 26' passes but is saved
  // with its small letter. '16' fails, being shorter than five characters.
  const isRc = /^[0-9A-Z/ -]{5,30}$/.test(rc.trim().toUpperCase());
  return {
    nif: numberProblem(nif),
    nis: numberProblem(nis),
    ai: numberProblem(ai),
    rc: rc.trim() === '' || isRc ? undefined : texts.rcForm,
  };
}

/** Keeps texts that the shop has written in other languages. */
export function documentData(typed: DocumentDetails, stored: JsonObject, language: Language): JsonObject {
  const { currency, taxed, nif, nis, rc, ai, conditions, bilingual } = typed;
  const locale = stored['documents.locale'] ?? null;
  // Clearing the bilingual choice turns 'bilingual_fr_ar' into the current language, for example
  // 'ar'. Any other stored locale stays as it is, even if the form is used in another language.
  const inOne = locale === bilingualLocale ? language : locale;
  // A locked currency is left out altogether. Cleared conditions are saved as null under their
  // language, not removed: `typedDocuments` takes the presence of the key to mean that the shop
  // wants none, and would otherwise bring back the usual text.
  return {
    ...(!isCurrencyLocked(stored) && { currency }),
    'tax.enabled': taxed,
    'shop.nif': trimToNull(nif),
    'shop.nis': trimToNull(nis),
    'shop.rc': trimToNull(rc),
    'shop.ai': trimToNull(ai),
    [conditionsKey]: { ...objectOf(stored[conditionsKey]), [language]: trimToNull(conditions) },
    'documents.locale': bilingual ? bilingualLocale : inOne,
  };
}

/**
 * An empty number is fine, since none of these is required. Spaces inside are not: '0016 16' gives
 * `digitsOnly`. Digits alone may still be too long, as 31 of them are.
 */
function numberProblem(written: string) {
  const number = written.trim();
  return number === '' || /^\d+$/.test(number) ? tooLong(number, 30) : texts.digitsOnly;
}
