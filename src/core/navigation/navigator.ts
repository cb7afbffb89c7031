import { createContext, useContext, useMemo } from 'react';
import { service } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { type Handlers, useHandler } from './handlers.ts';

/** Moves between the app's pages. Addresses have the form of those in a browser: `/cases/new?customer=C1`. */
export interface Navigator {
  /**
   * Opens a page in place of the present one, within its section of the app. If the user would lose unsaved input, they are
   * asked first.
   */
  go(url: string): void;
  /** Like `go`. Resolves when the user has left for another section of the app, so that temporary settings can be undone. */
  visit(url: string): Promise<void>;
  /** Opens a page on top of the present one. Resolves with the result that `pop` gives, or undefined. */
  push<T = unknown>(url: string, extra?: unknown): Promise<T | undefined>;
  /** Opens a page in place of the present one, which is finished, such as a form that was saved. Going back skips it. */
  replace(url: string): void;
  /** Like `go`, but the present page is finished, and even the browser's back button skips it. */
  leaveFor(url: string): void;
  /** Closes the page. Whoever opened it with `push` gets the result. */
  pop(result?: unknown): void;
  /**
   * Closes all pages, runs `change`, and opens the present page again: their contents belonged to something else, such as
   * another branch. If the user would lose unsaved input, they are asked first.
   */
  beginAnew(change: () => void): Promise<void>;
  /** Does what a back button does: closes an open dialog, lets a form ask about unsaved changes, or leaves the page. */
  back(): void;
}

/** The app overrides it. Without that, as in the gallery, nothing happens. */
export const navigatorProvider = service(
  'navigator',
  (): Navigator => ({
    go() {},
    visit: async () => {},
    push: async () => undefined,
    replace() {},
    leaveFor() {},
    pop() {},
    beginAnew: async (change) => change(),
    back() {},
  }),
);

interface OpenPage {
  /** Undefined for a page outside the navigator, as in the gallery. */
  readonly id?: string;
  readonly canPop: boolean;
  readonly isShown: () => boolean;
}

/** The page that contains the component. */
export const PageContext = createContext<OpenPage | undefined>(undefined);

/**
 * The navigator for a component on a page. Its `pop`, `replace` and `leaveFor` only leave this page, and do nothing if the
 * user has already moved on. `canPop` tells whether there is a page below.
 *
 *     const navigator = useNavigator();
 *     const customer = await navigator.push<Customer>('/customers/new');
 */
export function useNavigator(): Navigator & { readonly canPop: boolean } {
  const navigator = useContainer().read(navigatorProvider);
  const page = useContext(PageContext);
  return useMemo(() => {
    const isShown = () => page?.isShown() ?? true;
    return {
      go: (url) => navigator.go(url),
      visit: (url) => navigator.visit(url),
      push: (url, extra) => navigator.push(url, extra),
      replace: (url) => {
        if (isShown()) navigator.replace(url);
      },
      leaveFor: (url) => {
        if (isShown()) navigator.leaveFor(url);
      },
      pop: (result) => {
        if (isShown()) navigator.pop(result);
      },
      beginAnew: (change) => navigator.beginAnew(change),
      back: () => navigator.back(),
      canPop: page?.canPop ?? false,
    };
  }, [navigator, page]);
}

export const backHandlersProvider = service('backHandlers', (): Handlers => []);

/**
 * Handles the back button, including the browser's, while there is a handler: to close a dialog, or to ask about unsaved
 * changes.
 *
 *     useBack(changed ? askToLeave : undefined);
 */
export function useBack(handle: (() => unknown) | undefined, applies = () => true): void {
  const page = useContext(PageContext);
  // A page that was left stays in sight until the next one is loaded.
  useHandler(backHandlersProvider, handle, () => (page?.isShown() ?? true) && applies());
}

/** The back button does nothing while this is true, from the very moment on: `useHeldBack(form.isSaving)`. */
export function useHeldBack(isHeld: (() => boolean) | undefined): void {
  useBack(isHeld && (() => {}), isHeld);
}
