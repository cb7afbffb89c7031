import { currentSessionProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';

export const currencies = ['DZD', 'EUR', 'USD'] as const;

export type Currency = (typeof currencies)[number];

/** The currency of a stored code; dinars for one that the app does not know. */
export function currencyOf(code: string | null | undefined): Currency {
  return currencies.find((currency) => currency === code?.toUpperCase()) ?? 'DZD';
}

export const shopCurrencyProvider = service('shopCurrency', (ref) =>
  currencyOf(ref.watch(currentSessionProvider)?.tenant.currency),
);
