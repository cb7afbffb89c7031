/*
 * Builds rules, quotes, discounts and lines for tests from the app's own empty values, so that a
 * test names just what matters to it. Changes are spread last and replace whole fields: `devices`
 * given to `someQuote` replaces the phone and is not merged with it.
 */
import { permissions } from '#core/auth/permissions.ts';
import {
  emptyItem,
  emptyQuote,
  freeLine,
  noDiscount,
  type QuoteDiscount,
  type QuoteDraft,
  type QuoteLineDraft,
} from '../data/draft/quote-draft.ts';
import type { QuoteRules } from '../data/quote-rules.ts';
import type { QuoteSettings } from '../data/quote-settings.ts';

/** Rules for tests: a shop without tax, and a member with all rights. */
export function someRules(
  settings: Partial<QuoteSettings> = {},
  facts: Partial<Omit<QuoteRules, 'settings'>> = {},
): QuoteRules {
  // The tax rates are filled in although tax is off, so a test can switch it on with `taxEnabled`
  // alone.
  return {
    settings: {
      isEnabled: true,
      validityDays: 15,
      defaultTier: 'retail',
      currency: 'DZD',
      taxEnabled: false,
      pricesIncludeTax: true,
      defaultTaxRate: 1900,
      taxRates: [0, 1900, 900],
      roundTotalTo: 100,
      ...settings,
    },
    permissions: new Set(permissions),
    highestDiscount: 10_000,
    today: '2026-03-02',
    ...facts,
  };
}

/** A valid quote for tests: a phone with one line, for 500,000 centimes. */
export function someQuote(changes: Partial<QuoteDraft> = {}, rules = someRules()): QuoteDraft {
  // Labor of 100,000 and a line at 400,000 make up the 500,000.
  const phone = { ...emptyItem('phone'), reportedProblem: 'Écran cassé', laborPrice: 100_000 };
  const devices = [{ ...phone, lines: [someLine({ unitPrice: 400_000 })] }];
  return { ...emptyQuote(rules), devices, ...changes };
}

export function someDiscount(changes: Partial<QuoteDiscount>): QuoteDiscount {
  return { ...noDiscount, discountReason: 'fidèle', ...changes };
}

export function someLine(changes: Partial<QuoteLineDraft> = {}): QuoteLineDraft {
  return { ...freeLine('retail'), name: 'Écran', ...changes };
}
