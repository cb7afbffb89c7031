import type { ShopChoice } from '#core/auth/login-response.ts';
import { state } from '#core/providers/index.ts';

/** The shops to choose from, with the password that was typed: it lets the member in again without the server. */
export const pendingShopChoiceProvider = state<
  { readonly choice: ShopChoice; readonly password: string | undefined } | undefined
>('pendingShopChoice', () => undefined);
