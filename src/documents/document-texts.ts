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
  /** The shop's. */
  readonly zone: Zone;
}

/** The words and figures of one document, in its language or in two. */
export interface DocumentTexts {
  /** A caption, a title or a label: `REÇU DE PAIEMENT · وصل دفع` in two languages. */
  join(text: Text | Plural, values?: TextValues): string;
  /** A long text: a paragraph for each language. */
  lines(text: Text, values?: TextValues): string[];
  /** Keeps a name or a number in order that stands among words, as figures turn around beside Arabic ones. */
  inOrder(words: string): string;
  /** Several things in one line: `Chargeur, Carte SIM` */
  list(words: readonly string[]): string;
  /** `31/03/2026` */
  date(instant: number): string;
  /** A day of the calendar, which no time zone moves: `31/03/2026` */
  day(day: Day): string;
  /** `31/03/2026 09:05` */
  dateTime(instant: number): string;
  /** `09:05` */
  time(instant: number): string;
  money(centimes: number, currency: Currency): string;
  /** `−500 DA`, what comes off a price. */
  discount(centimes: number, currency: Currency): string;
  /** `+500 DA` or `-500 DA` */
  difference(centimes: number, currency: Currency): string;
  /** `12,5 %`, of basis points. */
  percent(basisPoints: number): string;
}

/**
 * Writes texts, dates and amounts as a document shows them. A bilingual one has French figures.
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
  // Among Arabic words a figure would turn around. Elsewhere its marks keep printers from writing it in their own letters.
  const figure = (written: string) => (main === 'ar' ? written : withoutMarks(written));
  return {
    join(text, values) {
      const [words = '', arabic] = lines(text, values);
      // A sign or a brand is the same in both.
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

/** Arabic beside French is read from its own side, and goes to the next line as a whole where it has room there. */
function inOnePiece(arabic: string): string {
  return inOwnDirection(arabic.replaceAll(' ', '\u00a0'));
}

const arabicLetter = new RegExp(`[${arabicLetters}]`);

/** An Arabic label is read from the right also where it begins with a word such as `IMEI`. */
function fromTheRight(words: string): string {
  return arabicLetter.test(words) && firstStrongDirection(words) === 'ltr' ? `\u200f${words}` : words;
}

/** Only where two directions meet, as printers have no letters of their own for such marks. */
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
