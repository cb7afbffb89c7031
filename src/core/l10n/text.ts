import { type Plural, pluralForm } from './plural.ts';

export const languages = ['fr', 'en', 'ar'] as const;

export type Language = (typeof languages)[number];

/** The app's language for a code or locale such as `ar_DZ`; French for all others. */
export function languageCodeOf(locale: unknown): Language {
  const code = typeof locale === 'string' ? locale.split(/[-_]/)[0] : undefined;
  return languages.find((language) => language === code) ?? 'fr';
}

/** A text in the app's three languages. A feature declares its texts in its `texts.ts`. */
export type Text = Readonly<Record<Language, string>>;

/** The values for a text's `{placeholders}`. A text among them is translated too. */
export type TextValues = Readonly<Record<string, string | number | Text>>;

/**
 * Declares a text in French, English and Arabic.
 *
 *     const caseSaved = text('Réparation {reference} enregistrée', 'Repair {reference} saved', 'تم حفظ الإصلاح {reference}');
 */
export function text(fr: string, en: string, ar: string): Text {
  return { fr, en, ar };
}

/** Returns a text with its `{placeholders}` filled. Placeholders without a value stay. */
export interface Translate {
  (text: Text, values?: TextValues): string;
  (text: Plural, values: TextValues & { count: number }): string;
}

/**
 * Returns texts in a certain language, such as that of a document. Screens use `useText()`.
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
 * Returns texts for screens. French gets unbreakable spaces before signs like ";", so that none starts a line. SMS texts must
 * do without, as one such character doubles their price.
 */
export function screenTextIn(language: Language): Translate {
  const t = textIn(language);
  if (language !== 'fr') return t;
  return (text: Text | Plural, values?: TextValues) =>
    t(text as Text, values).replace(/ (?=[;:!?»%])|(?<=«) /g, '\u00a0');
}
