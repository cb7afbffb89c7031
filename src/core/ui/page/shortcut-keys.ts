/**
 * What a shortcut is called: a key as the browser names it, or a letter with `Ctrl+`, which stands for the Command key
 * too. Letters alone belong to the shell: it tells them from what a barcode scanner types.
 */
export type ShortcutKeys = 'Escape' | `F${number}` | `Ctrl+${string}`;

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>;

/** The keys that are held, in the words of a shortcut. */
export function keysOf({ key, code, ctrlKey, metaKey, altKey, shiftKey }: KeyPress): string {
  const held = [(ctrlKey || metaKey) && 'Ctrl+', altKey && 'Alt+', shiftKey && 'Shift+'];
  // An Arabic keyboard types no Latin letter: there the key's place tells which is meant.
  const letter = /^[a-z]$/i.test(key) ? key.toUpperCase() : /^Key(.)$/.exec(code)?.[1];
  return held.filter(Boolean).join('') + (letter ?? key);
}
