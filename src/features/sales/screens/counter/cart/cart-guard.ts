import { service } from '#core/providers/index.ts';
import { askBeforeClosing } from '#platform/closing-window.ts';
import { cartProvider } from '../../../data/cart/cart-provider.ts';

/** The cart is in the memory of the window alone, so the browser asks before that is closed or loaded again. */
export const cartGuardProvider = service('cartGuard', (ref) => {
  ref.onDispose(askBeforeClosing(() => ref.read(cartProvider).lines.length > 0));
});
