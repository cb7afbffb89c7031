import { readObject } from '#core/data/json.ts';
import type { Language } from '#core/l10n/text.ts';

/** Something that the shop named itself, with the name in other languages where somebody gave one. */
export interface Named {
  readonly name: string;
  readonly translations: Readonly<Partial<Record<string, string>>>;
}

/** What it is called in a language: `localName(category, 'ar')`. */
export function localName({ name, translations }: Named, language: Language): string {
  return translations[language] ?? name;
}

/** The texts of a stored translation column, by language; empty ones are none. */
export function readTranslations(stored: string | null): Named['translations'] {
  const texts = Object.entries(readObject(stored)).filter(([, text]) => typeof text === 'string' && text);
  return Object.fromEntries(texts) as Record<string, string>;
}
