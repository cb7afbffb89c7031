import type { Currency } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { formatPercent } from '#core/money/percent.ts';
import { formatQuantity, type QuantityOptions } from '#core/money/quantity.ts';
import { formatPhone } from '#core/phone/phone.ts';
import type { Day } from '#core/time/day.ts';
import { formatDate, formatDateTime, formatDay, formatTime } from '#core/time/format-date.ts';
import type { Zone } from '#core/time/zone.ts';
import type { Language } from './text.ts';

export type Formats = ReturnType<typeof formatsFor>;

/** Formats amounts, numbers and dates for a reader. Screens use `useFormats()`. */
export function formatsFor(language: Language, shopCurrency: Currency, zone: Zone) {
  return {
    /** An amount that is not known on this device is a dash. */
    money: (centimes: number | null, currency = shopCurrency) =>
      centimes === null ? '—' : formatMoney(centimes, language, currency),
    quantity: (value: number, options?: QuantityOptions) => formatQuantity(value, language, options),
    percent: (basisPoints: number, options?: { decimals: number }) =>
      formatPercent(basisPoints, language, options),
    phone: (text: string) => formatPhone(text),
    /** An instant's day, `31/03/2026`. */
    date: (instant: number) => formatDate(instant, language, zone),
    dateTime: (instant: number) => formatDateTime(instant, language, zone),
    time: (instant: number) => formatTime(instant, language, zone),
    /** A calendar day as it is stored, `2026-03-31`. */
    day: (day: Day) => formatDay(day, language),
  };
}
