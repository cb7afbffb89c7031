import { useContext, useEffect, useEffectEvent } from 'react';
import { useContainer } from '#core/providers/index.ts';
import { ModalScopeContext } from '../modal/modal-scope.ts';
import { openModalsProvider } from '../modal/open-modals.ts';
import { keysOf, type ShortcutKeys } from './shortcut-keys.ts';

const popups = '[role=menu], [role=listbox], [role=dialog], [role=alertdialog]';

/**
 * Keys that do something on this page or in this dialog, in text fields too. They rest while the page is hidden, and
 * while a dialog or a menu is open over it.
 *
 *     useShortcuts({ 'Ctrl+S': save, Escape: mayLeave ? leave : undefined });
 */
export function useShortcuts(
  shortcuts: { readonly [keys in ShortcutKeys]?: (() => unknown) | undefined },
): void {
  const container = useContainer();
  const modal = useContext(ModalScopeContext);
  const press = useEffectEvent((event: KeyboardEvent) => {
    const run = new Map(Object.entries(shortcuts)).get(keysOf(event));
    if (!run || event.defaultPrevented || event.isComposing) return;
    const over = event.target instanceof Element ? event.target.closest(popups) : null;
    const hasFocus = modal
      ? over === modal.popup.current
      : !over && container.read(openModalsProvider).length === 0;
    if (!hasFocus) return;
    // Also for a key that is held, or the browser would open its own "Save as".
    event.preventDefault();
    if (!event.repeat) run();
  });
  useEffect(() => {
    addEventListener('keydown', press);
    return () => removeEventListener('keydown', press);
  }, []);
}
