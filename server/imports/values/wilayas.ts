import { wilayas } from '#core/codes/wilayas.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { sameName } from './same-name.ts';

const capital = 16;
const numbers = new Map([
  ...[...wilayas.values()].flatMap(({ fr, ar }, index) =>
    [fr, ar].map((name) => [sameName(name), index + 1] as const),
  ),
  ...['Algiers', 'الجزائر العاصمة'].map((name) => [sameName(name), capital] as const),
]);

/** The code of a wilaya by its name or number: `16` for `Alger`, `16 - Alger` and `الجزائر`. */
export function readWilaya(text: string): string | undefined {
  const [, digits, name = ''] = /^(\d{0,2})(.*)$/s.exec(toLatinDigits(text).trim()) ?? [];
  const number = digits ? Number(digits) : numbers.get(sameName(name));
  return number && number <= wilayas.size ? String(number) : undefined;
}
