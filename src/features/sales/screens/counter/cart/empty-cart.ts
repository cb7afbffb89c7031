/*
 * Guards the emptying of the cart with a question; it only answers, and the caller does the
 * emptying.
 */
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { cartProvider } from '../../../data/cart/cart-provider.ts';
import * as texts from './texts.ts';

/** Asks before the cart is emptied, unless it is empty already. */
export async function mayEmptyCart(container: Container): Promise<boolean> {
  // With no lines there is nothing to lose, so the caller may go on at once.
  if (container.read(cartProvider).lines.length === 0) return true;
  const t = container.read(screenTextProvider);
  // The button repeats the title, so it names what it will do.
  return confirmDanger(container, {
    title: t(texts.emptyTheCart),
    message: t(texts.linesAreRemoved),
    confirmLabel: t(texts.emptyTheCart),
  });
}
