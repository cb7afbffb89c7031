import { useEffect, useEffectEvent } from 'react';
import type { Provider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';

/** What parts of the screen do for a key or a button of the whole app. The last one to register acts. */
export type Handlers = (() => unknown)[];

/**
 * Registers a handler while the component is on screen; a page that is hidden loses its turn until it shows again.
 *
 *     useHandler(backHandlersProvider, open ? close : undefined);
 */
export function useHandler(provider: Provider<Handlers>, handle: (() => unknown) | undefined): void {
  const container = useContainer();
  const run = useEffectEvent(() => handle?.());
  const active = handle !== undefined;
  useEffect(() => {
    if (!active) return;
    const handlers = container.read(provider);
    const handler = () => run();
    handlers.push(handler);
    return () => void handlers.splice(handlers.indexOf(handler), 1);
  }, [container, provider, active]);
}
