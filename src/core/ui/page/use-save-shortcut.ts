import { useShortcuts } from './use-shortcuts.ts';

/**
 * Handles Ctrl+S and Ctrl+Enter. This is also necessary while there is nothing to save, as the browser would save the page as
 * a file.
 */
export function useSaveShortcut(save: (() => unknown) | undefined): void {
  const press = () => save?.();
  useShortcuts({ 'Ctrl+S': press, 'Ctrl+Enter': press });
}
