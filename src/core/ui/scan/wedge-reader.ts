/** Nobody types this fast for as long as a code, Enter included: so many milliseconds a key. */
const slowestScan = 35;
/** A busy device hears a key late, and those after it at once. What comes after a longer pause is something else. */
const longestPause = 150;
const shortestCode = 4;

interface Press {
  /** The character that it types, if any. */
  readonly text: string;
  readonly at: number;
}

/**
 * Recognises a barcode scanner that works as a keyboard: it types a code far faster than people do, and ends it with
 * Enter.
 */
export class WedgeReader {
  #presses: readonly Press[] = [];

  /** What a scanner would have typed by now, if it is one. */
  get begun(): string {
    return textOf(this.#presses);
  }

  /** Takes a key, named as browsers name it, with its time in milliseconds. Gives the code that it completes. */
  press(key: string, at: number): string | undefined {
    const last = this.#presses.at(-1);
    const before = last && Math.floor(at - last.at) <= longestPause ? this.#presses : [];
    if (key !== 'Enter') {
      this.#presses = [...before, { text: /^[^\r\n]$/u.test(key) ? key : '', at }];
      return undefined;
    }
    this.#presses = [];
    const isScan = (from: Press, index: number) =>
      Math.floor((at - from.at) / (before.length - index)) <= slowestScan;
    const first = before.findIndex(isScan);
    const code = first < 0 ? '' : textOf(before.slice(first));
    return code.length >= shortestCode ? code : undefined;
  }
}

const textOf = (presses: readonly Press[]) => presses.map(({ text }) => text).join('');
