import { useContext } from 'react';
import { service } from '#core/providers/index.ts';
import { type Handlers, useHandler } from './handlers.ts';
import { PageContext } from './navigator.ts';

export const searchShortcutHandlersProvider = service('searchShortcutHandlers', (): Handlers => []);

/** For pages with a search field of their own: "/" and F2 then go to that field instead of the scan page. */
export function useSearchShortcut(search: () => unknown): void {
  const page = useContext(PageContext);
  // A page that was left stays in sight until the next one is loaded.
  useHandler(searchShortcutHandlersProvider, search, () => page?.isShown() ?? true);
}
