const longestGap = 35;
const shortestCode = 4;

/**
 * Recognises a barcode scanner that works as a keyboard: it types a code far faster than people do, and ends it with
 * Enter.
 */
export class WedgeReader {
  #text = '';
  #lastPress = Number.NEGATIVE_INFINITY;

  /** What a scanner would have typed by now, if it is one. */
  get begun(): string {
    return this.#text;
  }

  /** Takes a key, named as browsers name it, with its time in milliseconds. Gives the code that it completes. */
  press(key: string, at: number): string | undefined {
    if (Math.floor(at - this.#lastPress) > longestGap) this.#text = '';
    this.#lastPress = at;
    if (key === 'Enter') {
      const code = this.#text;
      this.#text = '';
      return code.length >= shortestCode ? code : undefined;
    }
    const isCharacter = /^[^\r\n]$/u.test(key);
    if (isCharacter) this.#text += key;
    return undefined;
  }
}
