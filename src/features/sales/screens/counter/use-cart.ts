import { type Container, state } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { Cart } from '../../data/cart/cart.ts';
import { cartProvider } from '../../data/cart/cart-provider.ts';

/**
 * The cart and a function that changes it.
 *
 *     const [cart, change] = useCart();
 *     <IconButton label={t(oneMore)} icon={mdiPlus} onPress={() => change(stepLine, line.key, 1)} />
 */
export function useCart() {
  const container = useContainer();
  const cart = useWatch(cartProvider);
  const change = <Arguments extends unknown[]>(operation: Operation<Arguments>, ...args: Arguments) =>
    changeCart(container, operation, ...args);
  return [cart, change] as const;
}

type Operation<Arguments extends unknown[]> = (cart: Cart, ...args: Arguments) => Cart;

/** Whether the cart is being recorded as a sale. */
export const isBeingSoldProvider = state('isBeingSold', () => false);

/**
 * Changes the cart from code that does not show it: `changeCart(container, addPart, part)`. While the cart is being recorded, it
 * stays as it is: the sale would not contain the change.
 */
export function changeCart<Arguments extends unknown[]>(
  container: Container,
  operation: Operation<Arguments>,
  ...args: Arguments
): void {
  if (!container.read(isBeingSoldProvider)) container.set(cartProvider, (cart) => operation(cart, ...args));
}
