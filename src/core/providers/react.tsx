import {
  Activity,
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import type { Container } from './container.ts';
import { Hold } from './hold.ts';
import type { LiveProvider, Provider } from './provider.ts';
import { areRead } from './until-read.ts';

const ContainerContext = createContext<Container | undefined>(undefined);

const HoldContext = createContext<Hold | undefined>(undefined);

/**
 * Whether the dialog around a component has been closed and is on its way out. It is then not drawn anew when data change, which
 * would hold up what people look at now.
 */
export const LeavingContext = createContext<{ readonly current: boolean }>({ current: false });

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
  const leaving = useContext(LeavingContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a family makes its members anew, their name tells which is meant
  const subscribe = useCallback(
    (changed: () => void) => {
      const follow = () => leaving.current || changed();
      const ends = [
        container.subscribe(provider, follow, { isHidden: () => leaving.current }),
        hold?.watching(provider),
      ];
      return () => {
        for (const end of ends) end?.();
      };
    },
    [container, hold, leaving, provider.name],
  );
  const read = () => container.read(provider);
  return useSyncExternalStore(subscribe, read, read);
}

/**
 * Reads what the parts of a page will show while the page itself is still being read, so that all of it is drawn once. False
 * until that is there.
 *
 *     const isRead = useReadAhead(caseBalanceProvider(caseId), caseCyclesProvider(caseId));
 */
export function useReadAhead(...providers: readonly LiveProvider<unknown>[]): boolean {
  const container = useContainer();
  const [isRead, setRead] = useState(() => areRead(container, providers));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page reads the same as long as it is open
  useEffect(() => {
    if (isRead) return;
    const check = () => setRead(areRead(container, providers));
    const ends = providers.map((provider) => container.subscribe(provider, check));
    check();
    return () => {
      for (const end of ends) end();
    };
  }, [container, isRead]);
  return isRead;
}

/** Hides its children without losing their state: text, scroll position, and the data that they watch. */
export function Kept({ shown, children }: { shown: boolean; children: ReactNode }) {
  const container = useContainer();
  const around = useContext(HoldContext);
  const [hold] = useState(() => new Hold(around));
  // Layout effects run before the hidden children stop watching their providers.
  useLayoutEffect(() => (shown ? hold.hiding : hold.keep(container)), [shown, hold, container]);
  return (
    <HoldContext value={hold}>
      <Activity mode={shown ? 'visible' : 'hidden'}>{children}</Activity>
    </HoldContext>
  );
}
