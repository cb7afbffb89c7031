/*
 * Turns a typed time into `HH:MM` on the 24-hour clock, or `undefined` if it is none.
 */
import { toLatinDigits } from '#core/l10n/digits.ts';

/** Reads a typed time: `18:30`, `18h30`, `1830`, `9`. */
export function readTime(text: string): string | undefined {
  // For `930` the hour first takes `93`, but the lone `0` is no minute, so the match backtracks to
  // `9` and `30`. Minutes need two digits, so `12:3` fails; without any they become `00`.
  const [, hour = '', minute = '0'] =
    /^\s*(\d{1,2})\s*[:h.]?\s*(\d{2})?\s*$/i.exec(toLatinDigits(text)) ?? [];
  // Text that does not match leaves `hour` empty and ends here too.
  if (!hour || Number(hour) > 23 || Number(minute) > 59) return undefined;
  return `${hour.padStart(2, '0')}:${minute.padStart(2, '0')}`;
}
