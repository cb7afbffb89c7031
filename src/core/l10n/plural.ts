import type { Language } from './text.ts';

/** A text with a count, in one language. `other` is used for counts without a form of their own. */
type PluralForms = Readonly<{ [category in Intl.LDMLPluralRule]?: string } & { other: string }>;

/** A text with a count, in all three languages. */
export type Plural = Readonly<Record<Language, PluralForms>>;

/**
 * Declares a text that depends on a count, in French, English and Arabic. Use it like any other text.
 *
 *     const partCount = plural(
 *       { zero: 'Aucune pièce', one: '{count} pièce', other: '{count} pièces' },
 *       { zero: 'No parts', one: '{count} part', other: '{count} parts' },
 *       { zero: 'لا توجد قطع', one: 'قطعة واحدة', two: 'قطعتان', few: '{count} قطع', many: '{count} قطعة', other: '{count} قطعة' },
 *     );
 *     t(partCount, { count: parts.length })
 */
export function plural(fr: PluralForms, en: PluralForms, ar: PluralForms): Plural {
  return { fr, en, ar };
}

const rules = {
  fr: new Intl.PluralRules('fr'),
  en: new Intl.PluralRules('en'),
  ar: new Intl.PluralRules('ar'),
} satisfies Record<Language, Intl.PluralRules>;

/**
 * The form for a count. A form for exactly 0, 1 or 2 comes first. The language's own rules know no "No parts" in English, and
 * treat 0 like 1 in French.
 */
export function pluralForm(language: Language, forms: PluralForms, count: number): string {
  const exact = [forms.zero, forms.one, forms.two][count];
  if (exact !== undefined) return exact;
  const category = rules[language].select(count);
  return forms[category] ?? (category === 'two' ? forms.few : undefined) ?? forms.other;
}
