import { useShortcuts } from './use-shortcuts.ts';

/** Ctrl+S and Ctrl+Enter. Taken also while nothing can be saved, or the browser would save the page as a file. */
export function useSaveShortcut(save: (() => unknown) | undefined): void {
  const press = () => save?.();
  useShortcuts({ 'Ctrl+S': press, 'Ctrl+Enter': press });
}
