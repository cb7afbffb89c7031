import { isEmail } from '#core/data/is-email.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { HIGHEST_AMOUNT, MOST_PIECES } from '#core/money/number-limits.ts';
import { normalizePhone, storedPhone } from '#core/phone/phone.ts';
import type { Day } from '#core/time/day.ts';
import { sameName } from './same-name.ts';

// Each function reads the text of a cell that is not empty, and returns undefined if it makes no sense.

/** Also restores numbers that lost their leading 0 or plus in a spreadsheet. */
export function readPhone(text: string): string | undefined {
  // `+213 (0)555 12 34 56`: the 0 is not dialled after the country code.
  const number = normalizePhone(text).replace(/^(\+?(?:213|33|44))0/, '$1');
  return storedPhone(number) ?? storedPhone(`0${number}`) ?? storedPhone(`+${number}`);
}

/** A cell can contain several numbers: `0555 12 34 56 / 0661 12 34 56`. */
export function readPhones(text: string): string[] | undefined {
  const only = readPhone(text);
  if (only) return [only];
  for (const between of betweenPhones) {
    const phones = text.split(between).map(readPhone);
    if (phones.every((phone) => phone !== undefined)) return phones;
  }
  return undefined;
}

/** Spaces and hyphens also occur inside numbers, so they only separate numbers if nothing else does. */
const betweenPhones = [/[/,;|\n]|\s(?:ou|et|or|and|أو|و)\s/i, /[\s-]+/];

export function readEmail(text: string): string | undefined {
  return isEmail(text) && text.length <= textLimits.customer.email ? text : undefined;
}

export type DecimalMark = ',' | '.';

/**
 * The decimal separator of a file's amounts, if all of them agree. `12,50` and `0,500` show it, but `12,345` could be
 * thousands.
 */
export function decimalMarkOf(amounts: readonly string[]): DecimalMark | undefined {
  const marks = amounts.flatMap((text) => {
    const [, last, first] = /([.,])(?:\d{1,2}|\d{4,})\D*$|^0([.,])/.exec(toLatinDigits(text)) ?? [];
    return last ?? first ?? [];
  });
  const [mark] = marks;
  return marks.every((other) => other === mark) ? (mark as DecimalMark | undefined) : undefined;
}

/**
 * In centimes. Reads `1 500,50 DA`, `1,500.50`, `1.500` and `١٥٠٠`. `decimalMark` decides amounts that could be read
 * both ways.
 */
export function readAmount(text: string, decimalMark?: DecimalMark): number | undefined {
  const number = toLatinDigits(text)
    .replace(/^(d\.?a|dzd|دج|د\.ج)|(d\.?a|dzd|دج|د\.ج)\.?$/i, '')
    .replace(/[\s\u00a0\u202f'’٬]/g, '')
    .replace(/٫/g, ',');
  const centimes = Math.round(Number(withDecimalPoint(number, decimalMark)) * 100);
  const isAmount = /^\d[\d.,]*$/.test(number) && centimes <= HIGHEST_AMOUNT;
  return isAmount ? centimes : undefined;
}

/** The last separator marks the decimals, unless it stands where thousands are separated. */
function withDecimalPoint(number: string, decimalMark: DecimalMark | undefined): string {
  const [, mark, more] = /^[1-9]\d{0,2}([.,])\d{3}((?:\1\d{3})*)$/.exec(number) ?? [];
  if (mark && (more || mark !== decimalMark)) return number.replace(/[.,]/g, '');
  const [, whole = number, decimals = ''] = /^(.*)[.,](\d*)$/.exec(number) ?? [];
  const isWhole = /^\d+$/.test(whole) || /^\d{1,3}([.,]\d{3})+$/.test(whole);
  return isWhole ? `${whole.replace(/[.,]/g, '')}.${decimals}` : 'none';
}

/**
 * A whole number of pieces. `1,000` are a thousand, as in amounts. If the file's amounts have a decimal comma, it could
 * also be one piece, so it is not read.
 */
export function readCount(text: string, decimalMark?: DecimalMark): number | undefined {
  const number = toLatinDigits(text).replace(/[\s\u00a0\u202f]/g, '');
  const [, mark] = /^[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*$/.exec(number) ?? [];
  if (mark && mark === decimalMark) return undefined;
  const whole = mark ? number.replaceAll(mark, '') : number.replace(/[.,]0+$/, '');
  return /^\d{1,9}$/.test(whole) && Number(whole) <= MOST_PIECES ? Number(whole) : undefined;
}

const yes = ['1', 'oui', 'o', 'vrai', 'yes', 'y', 'true', 'x', 'نعم', 'صحيح'].map(sameName);
const no = ['0', 'non', 'n', 'faux', 'no', 'false', 'لا', 'خطا'].map(sameName);

export function readFlag(text: string): boolean | undefined {
  const word = sameName(toLatinDigits(text));
  if (yes.includes(word)) return true;
  return no.includes(word) ? false : undefined;
}

interface ReadDate {
  readonly day: Day;
  /** `18:30`, if the cell contains a time. */
  readonly time: string | undefined;
}

/** `31/12/2026`, `31-12-26 18:30`, `2026-12-31`, or the number of a day as Excel counts them. */
export function readDate(text: string): ReadDate | undefined {
  const written = toLatinDigits(text).trim();
  if (/^\d{5}(\.\d+)?$/.test(written)) return dayCounted(Number(written));
  const [date = '', hours] = written.split(/[\sT]+/);
  const parts = date.split(/[/.-]/).map(Number);
  if (parts.length !== 3 || parts.some((part) => !Number.isInteger(part))) return undefined;
  const [year, month, day] = parts[0]! > 31 ? parts : parts.toReversed();
  const full = year! < 100 ? 2000 + year! : year!;
  const at = new Date(Date.UTC(full, month! - 1, day!));
  const isDay = at.getUTCMonth() === month! - 1 && at.getUTCDate() === day && full >= 1990 && full < 2100;
  if (!isDay) return undefined;
  // Spreadsheets write midnight if no time was typed.
  const time = /^(?!0?0:00)([01]?\d|2[0-3]):([0-5]\d)/.exec(hours ?? '');
  return {
    day: at.toISOString().slice(0, 10),
    time: time ? `${time[1]!.padStart(2, '0')}:${time[2]}` : undefined,
  };
}

function dayCounted(count: number): ReadDate | undefined {
  const at = new Date(Math.round((count - 25_569) * 1_440) * 60_000);
  const [day = '', time = ''] = at.toISOString().split('T');
  if (day < '1990' || day >= '2100') return undefined;
  return { day, time: count % 1 === 0 ? undefined : time.slice(0, 5) };
}
