/*
 * Writes instants and calendar days as day-first text. An instant is first split into calendar
 * parts for its zone, then the assembled text goes through `writeFigure`, which gets the language
 * and options. Without a zone, the default of those helpers applies.
 */
import type { Language } from '#core/l10n/text.ts';
import { type FigureOptions, writeFigure } from '#core/l10n/write-figure.ts';
import { type Day, dayOf } from './day.ts';
import type { Zone } from './zone.ts';
import { zonedParts } from './zoned-parts.ts';

/** `31/03/2026`: the day that an instant falls on in the zone, by default that of Algiers. */
export function formatDate(
  instant: number,
  language: Language,
  zone?: Zone,
  options?: FigureOptions,
): string {
  return formatDay(dayOf(instant, zone), language, options);
}

/** `31/03/2026 09:05` */
export function formatDateTime(
  instant: number,
  language: Language,
  zone?: Zone,
  options?: FigureOptions,
): string {
  // Date and time come from one split, so both belong to the same zone.
  const { day, month, year, hour, minute } = zonedParts(instant, zone);
  return writeFigure(`${day}/${month}/${year} ${hour}:${minute}`, language, options);
}

/** `09:05` */
export function formatTime(
  instant: number,
  language: Language,
  zone?: Zone,
  options?: FigureOptions,
): string {
  const { hour, minute } = zonedParts(instant, zone);
  return writeFigure(`${hour}:${minute}`, language, options);
}

/** `2026-03-31` as `31/03/2026` */
export function formatDay(day: Day, language: Language, options?: FigureOptions): string {
  // Reorders the text without making a `Date`, so no zone can shift the day.
  return writeFigure(day.split('-').reverse().join('/'), language, options);
}
