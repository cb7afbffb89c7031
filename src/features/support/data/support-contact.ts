import { dataIn } from '#core/api/own-answer.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import type { Language } from '#core/l10n/text.ts';

/** Other ways to reach support. Missing ones are not shown. */
export interface SupportContact {
  readonly phone?: string | undefined;
  /** In international form. */
  readonly whatsapp?: string | undefined;
  readonly email?: string | undefined;
  /** The opening hours by language, in the server's order. */
  readonly hours: readonly (readonly [language: string, words: string])[];
}

export function readContact(answer: unknown): SupportContact {
  const { phone, whatsapp, email, hours } = dataIn(answer);
  const number = textOf(whatsapp);
  return {
    phone: textOf(phone),
    whatsapp: number && `+${number}`,
    email: textOf(email),
    hours: Object.entries(objectOf(hours)).flatMap(([language, words]) =>
      textOf(words)?.trim() ? [[language, String(words)] as const] : [],
    ),
  };
}

/** The opening hours in the user's language, or else in French or any other. */
export function hoursIn(language: Language, { hours }: SupportContact): string | undefined {
  const inLanguage = new Map(hours);
  return inLanguage.get(language) ?? inLanguage.get('fr') ?? hours[0]?.[1];
}
