import { useEffect, useEffectEvent } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { isTyping } from '#core/ui/fields/is-typing.ts';
import { openModalsProvider } from '#core/ui/modal/open-modals.ts';
import { openPopup } from '#core/ui/page/use-gets-keys.ts';
import { type ShellShortcut, ShortcutKeys } from './shortcut-keys.ts';
import { singleKeyShortcutsProvider } from './single-key-shortcuts.ts';

/** Listens to all keys while the shell is visible, wherever the focus is. */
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

/**
 * F5 reloads the app. At the counter it is easily pressed by accident, between two shortcuts.
 */
const browserKeys = ['F3', 'F5', 'F6'];

/**
 * Stops the browser's own reaction to keys that the app uses, such as print and find. Pages and dialogs still get them
 * first. Also stops a held Enter key from pressing the buttons that appear one after another.
 */
export function useOwnKeys(): void {
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const beginsLine = event.target instanceof HTMLTextAreaElement;
      if (event.repeat && event.key === 'Enter' && !beginsLine) event.preventDefault();
      const isPrint = event.code === 'KeyP' && (event.ctrlKey || event.metaKey);
      if (!isPrint && !browserKeys.includes(event.key)) return;
      // Added during the event, so it runs after all other handlers.
      const last = (same: KeyboardEvent) => same === event && event.preventDefault();
      addEventListener('keydown', last, { once: true });
    };
    addEventListener('keydown', press, { capture: true });
    return () => removeEventListener('keydown', press, { capture: true });
  }, []);
}
