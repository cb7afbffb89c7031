import { useEffect, useEffectEvent } from 'react';
import type { Provider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';

/** Handlers for a key or button that concerns the whole app. Only the last one registered is called. */
export type Handlers = (() => unknown)[];

/**
 * Registers a handler while the component is on the screen. It is suspended while its page is hidden.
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
