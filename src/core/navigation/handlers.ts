import { useEffect, useEffectEvent } from 'react';
import type { Provider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';

interface Handler {
  readonly run: () => unknown;
  readonly applies: () => boolean;
}

/** Handlers for a key or button that concerns the whole app. Only the last one registered that applies is called. */
export type Handlers = Handler[];

export function presentHandler(handlers: Handlers): (() => unknown) | undefined {
  return handlers.findLast(({ applies }) => applies())?.run;
}

/**
 * Registers a handler while the component is on the screen. It is suspended while its page is hidden. `applies` is asked when
 * the key or button is pressed.
 *
 *     useHandler(backHandlersProvider, open ? close : undefined);
 */
export function useHandler(
  provider: Provider<Handlers>,
  handle: (() => unknown) | undefined,
  applies: () => boolean = always,
): void {
  const container = useContainer();
  const run = useEffectEvent(() => handle?.());
  const appliesNow = useEffectEvent(() => applies());
  const active = handle !== undefined;
  useEffect(() => {
    if (!active) return;
    const handlers = container.read(provider);
    const handler = { run: () => run(), applies: () => appliesNow() };
    handlers.push(handler);
    return () => void handlers.splice(handlers.indexOf(handler), 1);
  }, [container, provider, active]);
}

const always = () => true;
