/** The job ended in the middle of a command. */
export class CutOff extends Error {
  override name = 'CutOff';
}

export class BytesReader {
  readonly #bytes: Buffer;
  #at = 0;

  constructor(bytes: Buffer) {
    this.#bytes = bytes;
  }

  get isAtEnd(): boolean {
    return this.#at >= this.#bytes.length;
  }

  byte(): number {
    return this.take(1)[0]!;
  }

  /** A number of two bytes, the lower one first. */
  number(): number {
    return this.take(2).readUInt16LE();
  }

  take(length: number): Buffer {
    const end = this.#at + length;
    if (end > this.#bytes.length) throw new CutOff();
    const taken = this.#bytes.subarray(this.#at, end);
    this.#at = end;
    return taken;
  }

  /** The capital letters that follow. */
  word(): string {
    let word = '';
    while (!this.isAtEnd && /[A-Z]/.test(String.fromCharCode(this.#bytes[this.#at]!))) {
      word += String.fromCharCode(this.byte());
    }
    return word;
  }

  /** The text before a mark. The mark is skipped. */
  until(mark: string): string {
    const end = this.#bytes.indexOf(mark, this.#at, 'latin1');
    if (end < 0) throw new CutOff();
    const text = this.#bytes.toString('latin1', this.#at, end);
    this.#at = end + mark.length;
    return text;
  }
}
