import { useEffect, useEffectEvent } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { isTyping } from '#core/ui/fields/is-typing.ts';
import { openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { openPopup } from '#core/ui/page/use-gets-keys.ts';
import { type ShellShortcut, ShortcutKeys } from './shortcut-keys.ts';
import { singleKeyShortcutsProvider } from './single-key-shortcuts.ts';

/** Listens to the whole keyboard, wherever the focus is, for as long as the shell shows. */
export function useShellKeys(run: (shortcut: ShellShortcut) => void): void {
  const container = useContainer();
  const runLatest = useEffectEvent(run);
  useEffect(() => {
    const keys = new ShortcutKeys({
      isCovered: () =>
        container.read(openModalsProvider).length > 0 || document.activeElement?.closest(openPopup) != null,
      isTyping,
      singleKeys: () => container.read(singleKeyShortcutsProvider),
      run: (shortcut) => runLatest(shortcut),
    });
    const press = (event: KeyboardEvent) => {
      if (keys.press(event)) event.preventDefault();
    };
    addEventListener('keydown', press);
    return () => {
      keys.stop();
      removeEventListener('keydown', press);
    };
  }, [container]);
}

/** F5 would load the app again and empty the cart: at the counter it lies between two keys in use. */
const browserKeys = ['F3', 'F5', 'F6'];

/**
 * Keeps the browser from answering to keys that are the app's own: print, find, leave the page. Pages and dialogs come
 * first, as they leave alone what was prevented before. An Enter that is held presses once, whatever comes up under it.
 */
export function useOwnKeys(): void {
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const beginsLine = event.target instanceof HTMLTextAreaElement;
      if (event.repeat && event.key === 'Enter' && !beginsLine) event.preventDefault();
      const isPrint = event.code === 'KeyP' && (event.ctrlKey || event.metaKey);
      if (!isPrint && !browserKeys.includes(event.key)) return;
      // What is added now is the last to be called.
      const last = (same: KeyboardEvent) => same === event && event.preventDefault();
      addEventListener('keydown', last, { once: true });
    };
    addEventListener('keydown', press, { capture: true });
    return () => removeEventListener('keydown', press, { capture: true });
  }, []);
}
