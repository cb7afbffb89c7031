import { service } from '#core/providers/index.ts';
import { type Handlers, useHandler } from './handlers.ts';

export const searchShortcutHandlersProvider = service('searchShortcutHandlers', (): Handlers => []);

/** For pages with a search field of their own: "/" and F2 then go to that field instead of the scan page. */
export function useSearchShortcut(search: () => unknown): void {
  useHandler(searchShortcutHandlersProvider, search);
}
