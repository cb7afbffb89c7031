export const languages = ['fr', 'en', 'ar'] as const;

export type Language = (typeof languages)[number];

/** A text in the app's three languages. A feature declares its texts in its `texts.ts`. */
export type Text = Readonly<Record<Language, string>>;

/** What fills a text's `{placeholders}`. */
export type TextValues = Readonly<Record<string, string | number>>;

/**
 * Declares a text in French, English and Arabic.
 *
 *     const caseSaved = text('Réparation {reference} enregistrée', 'Repair {reference} saved', 'تم حفظ الإصلاح {reference}');
 */
export function text(fr: string, en: string, ar: string): Text {
  return { fr, en, ar };
}

/** The text in one language, its placeholders filled. One without a value stays as it stands. */
export function say(language: Language, { [language]: words }: Text, values?: TextValues): string {
  if (!values) return words;
  return words.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder));
}
