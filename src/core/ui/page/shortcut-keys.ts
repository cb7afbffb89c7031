/**
 * The name of a shortcut: a key as browsers name it, or a letter with `Ctrl+`, which includes the Command key. Shortcuts with
 * a single letter belong to the shell, which can tell them apart from a barcode scanner.
 */
export type ShortcutKeys = 'Escape' | `F${number}` | `Ctrl+${string}`;

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>;

/** The pressed keys in the form of a shortcut. */
export function keysOf({ key, code, ctrlKey, metaKey, altKey, shiftKey }: KeyPress): string {
  const held = [(ctrlKey || metaKey) && 'Ctrl+', altKey && 'Alt+', shiftKey && 'Shift+'];
  // An Arabic keyboard types no Latin letters, so there the position of the key counts.
  const letter = /^[a-z]$/i.test(key) ? key.toUpperCase() : /^Key(.)$/.exec(code)?.[1];
  return held.filter(Boolean).join('') + (letter ?? key);
}
