import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { clockProvider } from '#core/time/clock.ts';
import { useKeptDraft } from '#core/ui/form/use-kept-draft.ts';
import { cartProvider } from '../../../data/cart/cart-provider.ts';
import { keptCart, keptCartStoreProvider, openKeptCart } from '../../../data/cart/kept-cart.ts';
import { inTurn } from '../in-turn.ts';

/** Keeps the cart for the next window, which can take this one's place at any moment, and fills it with what the last one left. */
export function useKeptCart(): void {
  const container = useContainer();
  const cart = useWatch(cartProvider);
  const now = useWatch(clockProvider);
  const [isOpened, setOpened] = useState(false);
  // Read once: while the app is being locked, the provider no longer belongs to the member who fills the cart.
  const [store] = useState(() => container.read(keptCartStoreProvider));
  const kept = useMemo(() => (cart.lines.length > 0 ? keptCart(cart, now()) : undefined), [now, cart]);
  useKeptDraft(store, kept, isOpened);

  const open = useEffectEvent(async () => {
    const viewer = container.read(viewerProvider);
    if (isOpened || !store || !viewer) return;
    const left = await openKeptCart(container.read(appDatabaseProvider), viewer, store, now());
    if (left && container.read(cartProvider).lines.length === 0) container.set(cartProvider, left);
  });
  // What is scanned at once is added to it.
  useEffect(() => {
    inTurn(() => open())
      .catch((error: unknown) => noteFailure(container, error))
      .finally(() => setOpened(true));
  }, [container]);
}
