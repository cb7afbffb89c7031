import type { Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider, highestDiscountProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import type { Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { type QuoteSettings, quoteSettingsProvider } from './quote-settings.ts';

/** What quotes have to keep to, at this moment. */
export interface QuoteRules {
  readonly settings: QuoteSettings;
  /** Of whoever writes the quote. */
  readonly permissions: ReadonlySet<Permission>;
  /** The highest discount that they may give, in basis points. */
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
