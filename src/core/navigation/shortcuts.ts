import { service } from '#core/providers/index.ts';
import { type Handlers, useHandler } from './handlers.ts';

export const searchShortcutHandlersProvider = service('searchShortcutHandlers', (): Handlers => []);

/** For a page with a search field of its own: "/" and F2 go there rather than to the scan page. */
export function useSearchShortcut(search: () => unknown): void {
  useHandler(searchShortcutHandlersProvider, search);
}
