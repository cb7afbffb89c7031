// Runs before the tests of this folder. In place of a browser, a `Drawing` holds what is on the screen.
import { vi } from 'vitest';
import type { Tab } from '#core/ui/layout/tabs.tsx';
import { drawn } from './drawing.ts';

const listeners = { addEventListener() {}, removeEventListener() {} };
const browser = {
  ...listeners,
  document: { ...listeners, documentElement: { lang: 'fr', clientWidth: 1280 } },
  getComputedStyle: () => ({ fontSize: '16px' }),
  location: { pathname: '/' },
  matchMedia: () => ({ ...listeners, matches: false }),
};
for (const [name, value] of Object.entries(browser)) vi.stubGlobal(name, value);
// What the app logs would hide what the test says.
for (const level of ['debug', 'info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
// What took long to read rests before it is read again. Here nothing takes long.
vi.spyOn(performance, 'now').mockReturnValue(0);
// Nor does a page that was just left wait for others before it is read again.
vi.mock('#core/db/visible-first.ts', () => ({
  VisibleFirst: class {
    run = (_: unknown, work: () => Promise<unknown>) => work();
  },
}));

vi.mock('react', async (original) => {
  const react = await original<typeof import('react')>();
  const useState = (initial: unknown) => drawn().stateAt(react.useId(), initial);
  const useEffect = (effect: () => unknown, needs?: readonly unknown[]) =>
    drawn().effectAt(react.useId(), effect, needs);
  return {
    ...react,
    useState,
    useRef: (current: unknown) => useState(() => ({ current }))[0],
    useEffect,
    useLayoutEffect: useEffect,
    useCallback: (call: unknown, needs: readonly unknown[]) => drawn().callbackAt(react.useId(), call, needs),
    useEffectEvent: (handler: unknown) => handler,
    useSyncExternalStore(subscribe: (changed: () => void) => () => void, read: () => unknown) {
      const drawing = drawn();
      useEffect(() => subscribe(drawing.outdate), [subscribe]);
      const value = read();
      const { status, error } = (value ?? {}) as { status?: string; error?: unknown };
      drawing.isLoading ||= status === 'loading';
      if (status === 'error') drawing.failures.push(error);
      return value;
    },
    useDeferredValue: (value: unknown) => value,
  };
});

vi.mock('react/jsx-dev-runtime', async (original) => {
  const react = await original<{ jsxDEV: (type: unknown, props: object, ...rest: unknown[]) => unknown }>();
  return {
    ...react,
    jsxDEV(type: unknown, props: object, ...rest: unknown[]) {
      drawn().note(props);
      return react.jsxDEV(type, props, ...rest);
    },
  };
});

// All tabs are open, but for the timeline, which asks the server. The first one tells how the record stands.
vi.mock('#core/ui/layout/tabs.tsx', async (original) => {
  const { createElement, Fragment } = await import('react');
  function Tabs({ tabs: [first, ...others] }: { tabs: readonly Tab[] }) {
    const more = others.filter(({ id }) => id !== 'timeline').map(({ content }) => content);
    return createElement(Fragment, null, first?.content, createElement('aside', null, ...more));
  }
  return { ...(await original<typeof import('#core/ui/layout/tabs.tsx')>()), Tabs };
});

vi.mock('#core/ui/feedback/show-failure.ts', () => {
  const fail = (_: unknown, error: unknown) => void drawn().failures.push(error);
  return { showFailure: fail, tellFailure: fail };
});

// There is nothing to draw papers on.
vi.mock('#features/printing/screens/print-dialog/print-preview.tsx', () => ({ PrintPreview: () => null }));
