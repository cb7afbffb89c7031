import { type KeyPress, meantByKeys } from './key-positions.ts';

const longestGap = 35;
/** People who type may press a few keys and Enter as fast as a scanner does. */
const surelyScanned = 4;

// Some keys of an Arabic keyboard write two letters, such as لا.
const character = /^ل?[^\r\n]$/u;
/** Scanners press these, too. All others come from somebody at the keyboard, perhaps in the middle of a code. */
const withoutCharacter = /^(Enter|Tab|Shift|Control|Alt|AltGraph|CapsLock)$/;

/**
 * Recognises a barcode scanner that works as a keyboard: it types much faster than people, and ends with Enter. Unlike people it
 * also lets go of each key before it presses the next one, by which shorter codes are known.
 */
export class WedgeReader {
  #presses: KeyPress[] = [];
  readonly #held = new Set<string>();
  #lastPress = Number.NEGATIVE_INFINITY;

  /** The keys that have followed each other as fast as a scanner types: the same list until a new code may have begun. */
  get begun(): readonly KeyPress[] {
    return this.#presses;
  }

  /** Takes a pressed key, and returns the code if it is complete. */
  press({ key, code, shiftKey, timeStamp }: KeyPress & { readonly timeStamp: number }): string | undefined {
    if (!character.test(key) && !withoutCharacter.test(key)) return undefined;
    if (Math.floor(timeStamp - this.#lastPress) > longestGap) this.#forget();
    this.#lastPress = timeStamp;
    if (key === 'Enter') {
      const isLetGo = this.#held.size === 0;
      const presses = this.#forget();
      const isScanned = presses.length >= surelyScanned || (presses.length > 0 && isLetGo);
      return isScanned ? meantByKeys(presses) : undefined;
    }
    // Programs that fill in a password go from field to field with it.
    if (key === 'Tab') this.#forget();
    if (!character.test(key)) return undefined;
    this.#presses.push({ key, code, shiftKey });
    this.#held.add(code);
    return undefined;
  }

  /** Takes a key that is let go. */
  release({ code }: Pick<KeyPress, 'code'>): void {
    this.#held.delete(code);
  }

  #forget(): readonly KeyPress[] {
    const presses = this.#presses;
    this.#presses = [];
    this.#held.clear();
    return presses;
  }
}
