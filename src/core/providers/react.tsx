import { createContext, type ReactNode, useCallback, useContext, useSyncExternalStore } from 'react';
import type { Container } from './container.ts';
import type { Provider } from './provider.ts';

const ContainerContext = createContext<Container | undefined>(undefined);

/** Keeps the providers that a page has used alive while the page is hidden. */
export const HoldContext = createContext<((provider: Provider<unknown>) => void) | undefined>(undefined);

export function ContainerScope({ container, children }: { container: Container; children: ReactNode }) {
  return <ContainerContext value={container}>{children}</ContainerContext>;
}

/** For taps: `container.read(caseRepositoryProvider).cancel(id)`. A service read at render would outlive a change of session. */
export function useContainer(): Container {
  const container = useContext(ContainerContext);
  if (!container) throw new Error('No ContainerScope above this component');
  return container;
}

/** The provider's value; the component renders again when it changes. */
export function useWatch<V>(provider: Provider<V>): V {
  const container = useContainer();
  const hold = useContext(HoldContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a family makes its members anew, their name tells which is meant
  const subscribe = useCallback(
    (changed: () => void) => {
      hold?.(provider);
      return container.subscribe(provider, changed);
    },
    [container, hold, provider.name],
  );
  const read = () => container.read(provider);
  return useSyncExternalStore(subscribe, read, read);
}
