import { objectOf, textOf } from '#core/data/json-values.ts';
import type { Language } from '#core/l10n/text.ts';

/** How support is reached without a ticket. What is missing cannot be offered. */
export interface SupportContact {
  readonly phone?: string | undefined;
  /** In international form. */
  readonly whatsapp?: string | undefined;
  readonly email?: string | undefined;
  /** By language, in the order in which they came. */
  readonly hours: readonly (readonly [language: string, words: string])[];
}

export function readContact(answer: unknown): SupportContact {
  const { phone, whatsapp, email, hours } = objectOf(objectOf(answer).data);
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

/** The opening hours in a reader's language, else in French, else in whichever there is. */
export function hoursIn(language: Language, { hours }: SupportContact): string | undefined {
  const inLanguage = new Map(hours);
  return inLanguage.get(language) ?? inLanguage.get('fr') ?? hours[0]?.[1];
}
