import { useContext, useEffect, useEffectEvent } from 'react';
import { PageContext } from '#core/navigation/navigator.ts';
import { keysOf, type ShortcutKeys } from './shortcut-keys.ts';
import { useGetsKeys } from './use-gets-keys.ts';

/**
 * Shortcuts for this page or dialog, which also work in text fields. They are inactive while the page is hidden, or a dialog
 * or menu is open above it.
 *
 *     useShortcuts({ 'Ctrl+S': save, Escape: mayLeave ? leave : undefined });
 */
export function useShortcuts(
  shortcuts: { readonly [keys in ShortcutKeys]?: (() => unknown) | undefined },
): void {
  const getsKeys = useGetsKeys();
  const page = useContext(PageContext);
  const press = useEffectEvent((event: KeyboardEvent) => {
    const run = new Map(Object.entries(shortcuts)).get(keysOf(event));
    if (!run || event.defaultPrevented || event.isComposing) return;
    if (!getsKeys(event)) return;
    // Also for a key that is held down, as the browser would otherwise open its own "Save as".
    event.preventDefault();
    if (isFunctionKey(event)) event.stopPropagation();
    // A page that was left stays in sight until the next one is loaded.
    const isShown = page?.isShown() ?? true;
    if (isShown && !event.repeat) run();
  });
  useEffect(() => {
    // Before anybody else: while a notice is shown, it would take the focus at F6.
    const pressFirst = (event: KeyboardEvent) => isFunctionKey(event) && press(event);
    addEventListener('keydown', pressFirst, { capture: true });
    addEventListener('keydown', press);
    return () => {
      removeEventListener('keydown', pressFirst, { capture: true });
      removeEventListener('keydown', press);
    };
  }, []);
}

const isFunctionKey = ({ key }: KeyboardEvent) => /^F\d/.test(key);
