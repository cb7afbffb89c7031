import type { Language } from '#core/l10n/text.ts';

const NARROW_SPACE = '\u202f';

export function decimalMark(language: Language): string {
  return language === 'en' ? '.' : ',';
}

/** `1234567` as `1,234,567` in English and with narrow spaces otherwise. */
export function groupThousands(digits: string, language: Language): string {
  return digits.replace(/\B(?=(\d{3})+$)/g, language === 'en' ? ',' : NARROW_SPACE);
}
