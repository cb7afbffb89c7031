import { useMemo } from 'react';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useWatch } from '#core/providers/react.tsx';
import { shopZoneProvider } from '#core/time/zone.ts';
import { type Formats, formatsFor } from './formats.ts';
import { useLanguage } from './language.ts';

/**
 * Formats amounts, numbers and dates for the screen, in its language and the shop's currency and time zone.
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
