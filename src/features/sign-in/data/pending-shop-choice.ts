import type { ShopChoice } from '#core/auth/login-response.ts';
import { state } from '#core/providers/index.ts';

/**
 * The shops to choose from. The typed password is kept as well, so that the member can unlock the app offline later.
 */
export const pendingShopChoiceProvider = state<
  { readonly choice: ShopChoice; readonly password: string | undefined } | undefined
>('pendingShopChoice', () => undefined);
