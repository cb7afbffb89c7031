import { service } from '#core/providers/index.ts';
import { type Handlers, useHandler } from './handlers.ts';

export const searchShortcutHandlersProvider = service('searchShortcutHandlers', (): Handlers => []);

export const printShortcutHandlersProvider = service('printShortcutHandlers', (): Handlers => []);

/** For a page with a search field of its own: "/" and F2 go there rather than to the scan page. */
export function useSearchShortcut(search: () => unknown): void {
  useHandler(searchShortcutHandlersProvider, search);
}

/** For a page that can print: Ctrl+P calls this. Nothing while there is nothing to print. */
export function usePrintShortcut(print: (() => unknown) | undefined): void {
  useHandler(printShortcutHandlersProvider, print);
}
