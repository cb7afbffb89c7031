import type { Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider, highestDiscountProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import type { Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { type QuoteSettings, quoteSettingsProvider } from './quote-settings.ts';

/** What a quote is checked against: the shop's settings, and the rights of the member who writes it. */
export interface QuoteRules {
  readonly settings: QuoteSettings;
  /** The rights of the member who writes the quote. */
  readonly permissions: ReadonlySet<Permission>;
  /** The highest discount that this member may give, in basis points. */
  readonly highestDiscount: number;
  readonly today: Day;
}

export const quoteRulesProvider = service(
  'quoteRules',
  (ref): QuoteRules => ({
    settings: ref.watch(quoteSettingsProvider),
    permissions: ref.watch(currentPermissionsProvider),
    highestDiscount: ref.watch(highestDiscountProvider),
    today: ref.watch(todayProvider),
  }),
  { whileWatched: true },
);
