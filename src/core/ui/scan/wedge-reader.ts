import { type KeyPress, meantByKeys } from './key-positions.ts';

const longestGap = 35;
const shortestCode = 4;

/** Recognises a barcode scanner that works as a keyboard: it types much faster than people, and ends with Enter. */
export class WedgeReader {
  #presses: KeyPress[] = [];
  #lastPress = Number.NEGATIVE_INFINITY;

  /** What has been typed so far, if it is a scanner. */
  get begun(): string {
    return this.#presses.map(({ key }) => key).join('');
  }

  /** Takes a pressed key, and returns the code if it is complete. */
  press({ key, code, shiftKey, timeStamp }: KeyPress & { readonly timeStamp: number }): string | undefined {
    if (Math.floor(timeStamp - this.#lastPress) > longestGap) this.#presses = [];
    this.#lastPress = timeStamp;
    if (key === 'Enter') {
      const presses = this.#presses;
      this.#presses = [];
      return presses.length >= shortestCode ? meantByKeys(presses) : undefined;
    }
    // Some keys of an Arabic keyboard write two letters, such as لا.
    const isCharacter = /^ل?[^\r\n]$/u.test(key);
    if (isCharacter) this.#presses.push({ key, code, shiftKey });
    return undefined;
  }
}
