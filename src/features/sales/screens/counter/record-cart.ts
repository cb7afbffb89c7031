/*
 * Turns the cart into a recorded sale and then empties the counter for the next customer. It runs
 * in the same queue as the scans, so articles requested earlier are in the cart by the time it is
 * read.
 */
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { printAfterSale } from '#features/printing/index.ts';
import { leftToPay, renewed } from '../../data/cart/cart.ts';
import { cartIssues } from '../../data/cart/cart-issues.ts';
import { cartProvider, cartRulesProvider } from '../../data/cart/cart-provider.ts';
import { saleOf } from '../../data/cart/sale-of-cart.ts';
import { changeDue } from '../../data/cart/tender.ts';
import { type RecordedSale, recordSale } from '../../data/record-sale.ts';
import { inTurn } from './in-turn.ts';
import { isBeingSoldProvider } from './use-cart.ts';

export interface SoldCart extends RecordedSale {
  readonly changeDue: number;
  readonly leftOnAccount: number;
}

/**
 * Records the sale in the cart and starts the next cart. Undefined if the cart has issues, which it shows by itself.
 */
export function recordCart(container: Container): Promise<SoldCart | undefined> {
  return inTurn(async () => {
    // This copy is also used for the result at the end, when the provider already holds the next
    // cart.
    const cart = container.read(cartProvider);
    if (cartIssues(cart, container.read(cartRulesProvider)).length > 0) return undefined;
    const sale = saleOf(cart);
    // Marks the cart as being sold until the transaction settles. After a failure the mark is
    // removed too, the error reaches the caller and the cart is kept for another try.
    container.set(isBeingSoldProvider, true);
    const recorded = await container
      .read(syncWriterProvider)
      .transaction(recordSale, sale)
      .finally(() => container.set(isBeingSoldProvider, false));
    container.set(cartProvider, renewed);
    // Printing is not awaited, so it does not hold up the next customer.
    void printAfterSale(container, recorded.id);
    return {
      ...recorded,
      changeDue: changeDue(cart.tender),
      leftOnAccount: leftToPay(cart),
    };
  });
}
