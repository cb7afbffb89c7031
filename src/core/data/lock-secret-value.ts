import { ValueObject } from './same-value.ts';

/**
 * The PIN, password or pattern of a customer's device. Only `reveal()` shows it, so that rows which contain it can be logged
 * safely.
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
