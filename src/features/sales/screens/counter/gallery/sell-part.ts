import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { type Container, state } from '#core/providers/index.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import type { PartSummary } from '#features/parts/data/index.ts';
import {
  addPart,
  hasStockFor,
  isOpenPrice,
  lineOf,
  lineOfPart,
  partKey,
  setPrice,
  setQuantity,
  updatePart,
} from '../../../data/cart/cart.ts';
import { cartProvider, cartRulesProvider } from '../../../data/cart/cart-provider.ts';
import { counterPrice } from '../../../data/cart/tier-price.ts';
import { editLine } from '../dialogs/edit-line.tsx';
import { inTurn } from '../in-turn.ts';
import { changeCart } from '../use-cart.ts';
import { soldOutNow } from './texts.ts';

interface Added {
  readonly name: string;
  /** Tells one piece from the next of the same article. */
  readonly count: number;
}

/** The article that was just added. It is shown for a moment. */
export const lastAddedProvider = state<Added | undefined>('lastAdded', () => undefined, {
  whileWatched: true,
});

export function tellAdded(container: Container, name: string): void {
  container.set(lastAddedProvider, (last) => ({ name, count: (last?.count ?? 0) + 1 }));
}

/** Adds one piece of a part to the cart. If the part has no fixed price, one is typed first. */
export function sellPart(container: Container, part: PartSummary): Promise<void> {
  return isOpenPrice({ part }) ? sellPartAs(container, part) : inTurn(() => addToCart(container, part));
}

/** Adds a part after asking for quantity and price. */
export function sellPartAs(container: Container, part: PartSummary): Promise<void> {
  return inTurn(() => addAs(container, part));
}

/**
 * Like `sellPart`, for callers that already run `inTurn`. Each scan adds one piece, even of a part whose price is
 * asked first.
 */
export async function addToCart(container: Container, part: PartSummary): Promise<void> {
  if (isOpenPrice({ part })) await addAs(container, part, 1);
  else add(container, part, 1);
}

async function addAs(container: Container, part: PartSummary, more = 0): Promise<void> {
  changeCart(container, updatePart, part);
  const cart = container.read(cartProvider);
  const known = lineOfPart(cart, part);
  const key = known?.key ?? partKey(part, cart.tier);
  const edited = await editLine(container, {
    key,
    name: part.name,
    qty: known ? known.qty + more : 1,
    unitPrice: counterPrice(part, cart.tier, cart.currency),
    ownPrice: known?.ownPrice,
    isOpenPrice: isOpenPrice({ part }),
    mayChangePrice: container.read(cartRulesProvider).mayApplyDiscounts,
  });
  if (!edited) return;
  if (lineOf(container.read(cartProvider), key)) changeCart(container, setQuantity, key, edited.qty);
  else if (edited.qty < 1 || !add(container, part, edited.qty)) return;
  changeCart(container, setPrice, key, edited.price);
}

function add(container: Container, part: PartSummary, qty: number): boolean {
  const { allowsNegativeStock } = container.read(cartRulesProvider);
  const { name } = part;
  if (!allowsNegativeStock && !hasStockFor(container.read(cartProvider), part, qty)) {
    // The pieces in the cart get the present price all the same.
    changeCart(container, updatePart, part);
    showSnack(container, container.read(screenTextProvider)(soldOutNow, { name }), {
      testId: 'pos-sold-out',
    });
    return false;
  }
  changeCart(container, addPart, part, qty);
  tellAdded(container, name);
  return true;
}
