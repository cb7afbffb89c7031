import { createContext, useContext, useMemo } from 'react';
import { service } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { type Handlers, useHandler } from './handlers.ts';

/** Moves between the app's locations, which are written as in its address bar: `/cases/new?customer=C1`. */
export interface Navigator {
  /**
   * Shows a location in place of the present one, in the branch that it belongs to. Who would lose by that what they have
   * typed is asked first, and may stay.
   */
  go(url: string): void;
  /** Like `go`. Resolves once the user has gone to another part of the app: what was set up for this visit can end. */
  visit(url: string): Promise<void>;
  /** Opens a location on top of the present page. Resolves with what that page was popped with, or nothing. */
  push<T = unknown>(url: string, extra?: unknown): Promise<T | undefined>;
  /** Opens a location in place of the page, which nobody comes back to: what was filled in there is done. */
  replace(url: string): void;
  /** Like `go`, from a page that nobody comes back to, not even with the browser's own button. */
  leaveFor(url: string): void;
  /** Leaves the page, and gives a result to whoever pushed it. */
  pop(result?: unknown): void;
  /**
   * Closes every page and opens the present one anew, after `change`: what they held belonged to something else. Who would
   * lose by that what they have typed is asked first, and may stay as they are.
   */
  beginAnew(change: () => void): Promise<void>;
  /** What a back button does: closes an open dialog, lets a form ask about its changes, else leaves the page. */
  back(): void;
}

/** The app puts the real one in its place; without it, as in the gallery, nothing moves. */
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
  /** None for a page that the navigator does not know, as in the gallery. */
  readonly id?: string;
  readonly canPop: boolean;
  readonly isShown: () => boolean;
}

/** The page that a component stands on. */
export const PageContext = createContext<OpenPage | undefined>(undefined);

/**
 * The navigator for a component of a page. Its `pop`, `replace` and `leaveFor` leave this page only: they do nothing when the user
 * has moved on in the meantime. `canPop` tells whether there is a page below.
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
 * Takes the back button, the browser's too, for as long as there is a handler: a dialog closes, a form asks first.
 *
 *     useBack(changed ? askToLeave : undefined);
 */
export function useBack(handle: (() => unknown) | undefined): void {
  useHandler(backHandlersProvider, handle);
}
