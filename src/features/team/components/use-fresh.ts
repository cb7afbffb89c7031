import { useEffect, useEffectEvent } from 'react';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';

/** Loads again what a page shows when somebody returns to it: who was invited may have joined meanwhile. */
export function useFresh(provider: LiveProvider<unknown>): void {
  const container = useContainer();
  const reload = useEffectEvent(() => {
    if (container.read(provider).data) container.refresh(provider);
  });
  // A page that is shown again runs its effects anew.
  useEffect(() => reload(), []);
}
