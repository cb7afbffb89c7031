import {
  Activity,
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import type { Container } from './container.ts';
import { Hold } from './hold.ts';
import type { Provider } from './provider.ts';

const ContainerContext = createContext<Container | undefined>(undefined);

const HoldContext = createContext<Hold | undefined>(undefined);

export function ContainerScope({ container, children }: { container: Container; children: ReactNode }) {
  return <ContainerContext value={container}>{children}</ContainerContext>;
}

/**
 * For event handlers: `container.read(syncWriterProvider).update(cases, id, { priority })`. Don't read services while
 * rendering, as they may belong to an earlier session by the time they are used.
 */
export function useContainer(): Container {
  const container = useContext(ContainerContext);
  if (!container) throw new Error('No ContainerScope above this component');
  return container;
}

/**
 * The provider's value. The component renders again when it changes.
 *
 *     const permissions = useWatch(currentPermissionsProvider);
 *     const { status, data } = useWatch(commonProblemsProvider); // a live one
 */
export function useWatch<V>(provider: Provider<V>): V {
  const container = useContainer();
  const hold = useContext(HoldContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a family makes its members anew, their name tells which is meant
  const subscribe = useCallback(
    (changed: () => void) => {
      const ends = [container.subscribe(provider, changed), hold?.watching(provider)];
      return () => {
        for (const end of ends) end?.();
      };
    },
    [container, hold, provider.name],
  );
  const read = () => container.read(provider);
  return useSyncExternalStore(subscribe, read, read);
}

/** Hides its children without losing their state: text, scroll position, and the data that they watch. */
export function Kept({ shown, children }: { shown: boolean; children: ReactNode }) {
  const container = useContainer();
  const [hold] = useState(() => new Hold());
  // Layout effects run before the hidden children stop watching their providers.
  useLayoutEffect(() => (shown ? undefined : hold.keep(container)), [shown, hold, container]);
  return (
    <HoldContext value={hold}>
      <Activity mode={shown ? 'visible' : 'hidden'}>{children}</Activity>
    </HoldContext>
  );
}
