import { arabicLetters, firstStrongDirection } from '#core/l10n/direction.ts';
import { inOwnDirection, withoutMarks } from '#core/l10n/isolate.ts';
import type { Plural } from '#core/l10n/plural.ts';
import { type Language, type Text, type TextValues, textIn } from '#core/l10n/text.ts';
import { writeFigure } from '#core/l10n/write-figure.ts';
import type { Currency } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { formatPercent } from '#core/money/percent.ts';
import type { Day } from '#core/time/day.ts';
import { formatDate, formatDateTime, formatDay, formatTime } from '#core/time/format-date.ts';
import type { Zone } from '#core/time/zone.ts';

interface DocumentTextOptions {
  readonly language: Language;
  readonly bilingual: boolean;
  readonly arabicDigits: boolean;
  /** The shop's time zone. */
  readonly zone: Zone;
}

/** Writes the texts and figures of one document, in one language or in two. */
export interface DocumentTexts {
  /** A short text, such as a title or a label. In two languages: `REÇU DE PAIEMENT · وصل دفع` */
  join(text: Text | Plural, values?: TextValues): string;
  /** A long text, with one paragraph for each language. */
  lines(text: Text | Plural, values?: TextValues): string[];
  /** Protects a name or number inside a sentence, because Arabic text around it would change the order of its parts. */
  inOrder(words: string): string;
  /** Joins several things in one line: `Chargeur, Carte SIM` */
  list(words: readonly string[]): string;
  /** `31/03/2026` */
  date(instant: number): string;
  /** A calendar day, independent of time zones: `31/03/2026` */
  day(day: Day): string;
  /** `31/03/2026 09:05` */
  dateTime(instant: number): string;
  /** `09:05` */
  time(instant: number): string;
  money(centimes: number, currency: Currency): string;
  /** A deduction: `−500 DA` */
  discount(centimes: number, currency: Currency): string;
  /** `+500 DA` or `-500 DA` */
  difference(centimes: number, currency: Currency): string;
  /** `12,5 %`, of basis points. */
  percent(basisPoints: number): string;
}

/**
 * Writes texts, dates and amounts in the languages of a document. Documents in two languages have French figures.
 *
 *     const t = documentTexts({ ...settings, zone });
 *     docRow(t.join(total), t.money(payment.amount, currency), { valueLtr: true })
 */
export function documentTexts({
  language,
  bilingual,
  arabicDigits,
  zone,
}: DocumentTextOptions): DocumentTexts {
  const spoken: readonly Language[] = bilingual ? ['fr', 'ar'] : [language];
  const [main = 'fr'] = spoken;
  const options = { arabicDigits };
  const lines = (text: Text | Plural, values: TextValues = {}) =>
    spoken.map((each) => textIn(each)(text as Text, eachInOrder(values, each)));
  // Direction marks keep figures in order between Arabic words. In other documents they are removed, because printers
  // could then not use their built-in fonts.
  const figure = (written: string) => (main === 'ar' ? written : withoutMarks(written));
  return {
    join(text, values) {
      const [words = '', arabic] = lines(text, values);
      // Both languages use the same word, such as a brand.
      return arabic === undefined || arabic === words
        ? fromTheRight(words)
        : `${words} · ${inOnePiece(arabic)}`;
    },
    lines,
    inOrder: (words) => inOrderAmong(words, spoken.includes('ar') ? 'ar' : main),
    list: (words) => words.join(main === 'ar' ? '، ' : ', '),
    day: (day) => figure(formatDay(day, main, options)),
    date: (instant) => figure(formatDate(instant, main, zone, options)),
    dateTime: (instant) => figure(formatDateTime(instant, main, zone, options)),
    time: (instant) => figure(formatTime(instant, main, zone, options)),
    percent: (basisPoints) =>
      figure(writeFigure(formatPercent(basisPoints, 'fr', { bare: true }), main, options)),
    money: (centimes, currency) => figure(formatMoney(centimes, main, currency, options)),
    discount: (centimes, currency) =>
      figure(formatMoney(-centimes, main, currency, options)).replace('-', '−'),
    difference: (centimes, currency) =>
      figure(formatMoney(centimes, main, currency, { ...options, plus: true })),
  };
}

/** Keeps the Arabic words beside French ones in their own direction, and on one line if they fit. */
function inOnePiece(arabic: string): string {
  return inOwnDirection(arabic.replaceAll(' ', '\u00a0'));
}

const arabicLetter = new RegExp(`[${arabicLetters}]`);

/** Makes an Arabic label run from right to left even if it begins with a Latin word such as `IMEI`. */
function fromTheRight(words: string): string {
  return arabicLetter.test(words) && firstStrongDirection(words) === 'ltr' ? `\u200f${words}` : words;
}

/** Adds direction marks only where two directions meet, because printers have no built-in characters for them. */
function inOrderAmong(words: string, language: Language): string {
  return language === 'ar' || arabicLetter.test(words) ? inOwnDirection(words) : words;
}

function eachInOrder(values: TextValues, language: Language): TextValues {
  const entries = Object.entries(values).map(([name, value]) => [
    name,
    typeof value === 'string' ? inOrderAmong(value, language) : value,
  ]);
  return Object.fromEntries(entries);
}
