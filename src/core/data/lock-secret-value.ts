import { ValueObject } from './same-value.ts';

/**
 * What unlocks a customer's device: its PIN, password or pattern. Only `reveal()` gives it away, so a row that holds
 * one can be logged or reported whole.
 *
 *     const secret = new LockSecretValue('2580');
 *     `${secret}`; // LockSecretValue([redacted])
 *     secret.reveal(); // 2580
 */
export class LockSecretValue extends ValueObject {
  readonly #text: string;

  constructor(text: string) {
    super();
    this.#text = text;
  }

  reveal(): string {
    return this.#text;
  }

  sameAs(other: LockSecretValue): boolean {
    return this.#text === other.#text;
  }

  override toString(): string {
    return 'LockSecretValue([redacted])';
  }

  toJSON(): string {
    return this.toString();
  }
}
