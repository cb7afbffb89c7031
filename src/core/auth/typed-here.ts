import type { Text } from '#core/l10n/text.ts';
import { type Ref, state } from '#core/providers/index.ts';

/**
 * What a member has typed whom this device let in without the server. It stays in the memory until the server has let them in,
 * too.
 */
export interface TypedHere {
  readonly userId: string;
  readonly pin?: string;
  readonly password?: string;
}

export const typedHereProvider = state<TypedHere | undefined>('typedHere', () => undefined);

/** Adds to what the same member has typed before: the server may want their password where the device took the PIN. */
export function noteTyped(ref: Pick<Ref, 'set'>, typed: TypedHere): void {
  ref.set(typedHereProvider, (known) => (known?.userId === typed.userId ? { ...known, ...typed } : typed));
}

/** Why the member has to sign in themselves, as the server is there but has not let them in. Until then, nothing is sent. */
export const whySignInAgainProvider = state<Text | undefined>('whySignInAgain', () => undefined);
