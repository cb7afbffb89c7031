import { type Plural, pluralForm } from './plural.ts';

export const languages = ['fr', 'en', 'ar'] as const;

export type Language = (typeof languages)[number];

/** The app's language for a stored code or a profile's locale, such as `ar_DZ`; French for what it does not speak. */
export function languageCodeOf(locale: unknown): Language {
  const code = typeof locale === 'string' ? locale.split(/[-_]/)[0] : undefined;
  return languages.find((language) => language === code) ?? 'fr';
}

/** A text in the app's three languages. A feature declares its texts in its `texts.ts`. */
export type Text = Readonly<Record<Language, string>>;

/** What fills a text's `{placeholders}`: a text among them is said in the same language. */
export type TextValues = Readonly<Record<string, string | number | Text>>;

/**
 * Declares a text in French, English and Arabic.
 *
 *     const caseSaved = text('Réparation {reference} enregistrée', 'Repair {reference} saved', 'تم حفظ الإصلاح {reference}');
 */
export function text(fr: string, en: string, ar: string): Text {
  return { fr, en, ar };
}

/** Gives a text, its `{placeholders}` filled. One without a value stays as it stands. */
export interface Translate {
  (text: Text, values?: TextValues): string;
  (text: Plural, values: TextValues & { count: number }): string;
}

/**
 * Gives texts in one language, such as a document's own. Screens take theirs from `useText()`.
 *
 *     const t = textIn('ar');
 *     t(partCount, { count: 3 })
 */
export function textIn(language: Language): Translate {
  return ({ [language]: words }: Text | Plural, values: TextValues = {}) => {
    const template = typeof words === 'string' ? words : pluralForm(language, words, Number(values.count));
    return template.replace(/\{(\w+)\}/g, (placeholder, name: string) => {
      const value = values[name] ?? placeholder;
      return typeof value === 'object' ? value[language] : String(value);
    });
  };
}

/**
 * Gives texts as screens show them: no French line begins with the ";" that belongs to the line before. A text message
 * does without, as one such space makes it cost double.
 */
export function screenTextIn(language: Language): Translate {
  const t = textIn(language);
  if (language !== 'fr') return t;
  return (text: Text | Plural, values?: TextValues) =>
    t(text as Text, values).replace(/ (?=[;:!?»%])|(?<=«) /g, '\u00a0');
}
