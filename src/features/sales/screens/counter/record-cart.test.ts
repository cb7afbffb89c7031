/*
 * Checks that the cart cannot change while its sale is being recorded, and can again after the
 * recording has failed. The writer is replaced by one that presses for another piece in the middle
 * of the transaction and then fails.
 */
import { expect, it } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { addFreeLine, cartAmounts, stepLine } from '../../data/cart/cart.ts';
import { cartProvider, cartRulesProvider } from '../../data/cart/cart-provider.ts';
import { recordCart } from './record-cart.ts';
import { changeCart } from './use-cart.ts';

it('shows the amount that is being recorded, whatever is pressed meanwhile', async () => {
  const oneMore = () => changeCart(container, stepLine, 'free:1', 1);
  const total = () => cartAmounts(container.read(cartProvider)).total;
  const container = new Container([
    override(cartRulesProvider, () => ({ highestDiscount: 0 }) as never),
    override(syncWriterProvider, () => {
      // The error carries the total as it stands after the press. One piece at 500 has to remain
      // 500 here.
      const transaction = async () => {
        oneMore();
        throw new Error(`${total()} not recorded`);
      };
      return { transaction } as never;
    }),
  ]);
  changeCart(container, addFreeLine, { name: 'Adaptateur', qty: 1, unitPrice: 500 });
  await expect(recordCart(container)).rejects.toThrow('500 not recorded');
  // The failed recording has kept the cart and released it, so this press counts: 2 × 500 = 1000.
  oneMore();
  expect(total()).toBe(1000);
  await container.dispose();
});
