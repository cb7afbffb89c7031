/*
 * Checks that a scan refused for lack of stock still brings the piece already in the cart to the
 * part's present price.
 */
import { expect, it } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import type { PartSummary } from '#features/parts/data/index.ts';
import { cartAmounts } from '../../../data/cart/cart.ts';
import { cartProvider, cartRulesProvider } from '../../../data/cart/cart-provider.ts';
import { sellPart } from './sell-part.ts';

it('takes the corrected price of the last piece when it is scanned again, though there is no other', async () => {
  const container = new Container([override(cartRulesProvider, () => ({ highestDiscount: 0 }) as never)]);
  const last = { id: 'cable', name: 'Câble', trackStock: true, qtyCache: 1, reservedQtyCache: 0 };
  for (const sellPrice of [500_000, 50_000]) await sellPart(container, { ...last, sellPrice } as PartSummary);
  // The first scan adds the piece at 500,000. The second adds nothing but reprices it, so the
  // total is 50,000, not 100,000.
  expect(cartAmounts(container.read(cartProvider)).total).toBe(50_000);
  await container.dispose();
});
