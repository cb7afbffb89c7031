import type { Text } from '#core/l10n/text.ts';
import { state } from '#core/providers/index.ts';

/**
 * What a member has typed whom this device let in without the server. It stays in the memory until the server has let them in,
 * too.
 */
export interface TypedHere {
  readonly userId: string;
  readonly secret: { readonly pin: string } | { readonly password: string };
}

export const typedHereProvider = state<TypedHere | undefined>('typedHere', () => undefined);

/** Why the member has to sign in themselves, as the server is there but has not let them in. Until then, nothing is sent. */
export const whySignInAgainProvider = state<Text | undefined>('whySignInAgain', () => undefined);
