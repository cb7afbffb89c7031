import { useEffect, useEffectEvent } from 'react';
import { keysOf, type ShortcutKeys } from './shortcut-keys.ts';
import { useGetsKeys } from './use-gets-keys.ts';

/**
 * Keys that do something on this page or in this dialog, in text fields too. They rest while the page is hidden, and
 * while a dialog or a menu is open over it.
 *
 *     useShortcuts({ 'Ctrl+S': save, Escape: mayLeave ? leave : undefined });
 */
export function useShortcuts(
  shortcuts: { readonly [keys in ShortcutKeys]?: (() => unknown) | undefined },
): void {
  const getsKeys = useGetsKeys();
  const press = useEffectEvent((event: KeyboardEvent) => {
    const run = new Map(Object.entries(shortcuts)).get(keysOf(event));
    if (!run || event.defaultPrevented || event.isComposing) return;
    if (!getsKeys(event)) return;
    // Also for a key that is held, or the browser would open its own "Save as".
    event.preventDefault();
    if (!event.repeat) run();
  });
  useEffect(() => {
    addEventListener('keydown', press);
    return () => removeEventListener('keydown', press);
  }, []);
}
