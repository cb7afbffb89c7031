/*
 * Joins the sync session with the currency of the current session's tenant, and works the result
 * out again when either changes.
 */
import { currentSessionProvider, syncSessionProvider } from '#core/auth/session.ts';
import { type Currency, currencyOf } from '#core/money/currency.ts';
import { service } from '#core/providers/index.ts';

/** The signed-in shop, with the member and branch. */
export interface ShopContext {
  readonly tenantId: string;
  readonly userId: string;
  readonly branchId: string | undefined;
  readonly currency: Currency;
}

export const shopContextProvider = service('shopContext', (ref): ShopContext | undefined => {
  const session = ref.watch(syncSessionProvider);
  const currency = currencyOf(ref.watch(currentSessionProvider)?.tenant.currency);
  // Without a sync session the whole context is undefined, even if a currency was found.
  return session && { ...session, currency };
});
