import { useMemo } from 'react';
import { type Currency, shopCurrencyProvider } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { formatPercent } from '#core/money/percent.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import { formatPhone } from '#core/phone/phone.ts';
import { useWatch } from '#core/providers/index.ts';
import type { Day } from '#core/time/day.ts';
import { formatDate, formatDateTime, formatDay, formatTime } from '#core/time/format-date.ts';
import { shopZoneProvider, type Zone } from '#core/time/zone.ts';
import { useLanguage } from './language.ts';
import type { Language } from './text.ts';

type Formats = ReturnType<typeof formatsFor>;

/**
 * Writes amounts, numbers and dates for the screen: in its language, the shop's currency and the shop's zone.
 *
 *     const format = useFormats();
 *     <td>{format.money(sale.total)}</td>
 */
export function useFormats(): Formats {
  const language = useLanguage();
  const currency = useWatch(shopCurrencyProvider);
  const zone = useWatch(shopZoneProvider);
  return useMemo(() => formatsFor(language, currency, zone), [language, currency, zone]);
}

function formatsFor(language: Language, shopCurrency: Currency, zone: Zone) {
  return {
    money: (centimes: number, currency = shopCurrency) => formatMoney(centimes, language, currency),
    quantity: (value: number) => formatQuantity(value, language),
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
