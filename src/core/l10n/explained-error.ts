import { type ErrorKey, errorTexts } from './error-texts.ts';
import type { Text, TextValues } from './text.ts';

interface RefusalBody {
  readonly title?: string | undefined;
  readonly detail?: string | undefined;
  /** Values for the text's placeholders. If both have one, `meta` is used. */
  readonly extras: Readonly<Record<string, unknown>>;
  readonly meta: Readonly<Record<string, unknown>>;
}

/**
 * A failure that the user can do something about, with a text that says what: one of `errorTexts`, or the feature's own.
 * Everything that shows errors shows this text, so no screen needs to know the class.
 *
 *     export class RegisterClosed extends ExplainedError {
 *       override name = 'RegisterClosed';
 *       constructor() {
 *         super('RegisterClosed', registerClosed);
 *       }
 *     }
 */
export class ExplainedError extends Error {
  readonly text: Text;
  readonly values: TextValues;
  /** The server's own explanation of a refusal. */
  readonly body?: RefusalBody;

  /** `message` is only for the log. */
  constructor(message: string, words: ErrorKey | Text, values: TextValues = {}) {
    super(message);
    this.text = typeof words === 'string' ? errorTexts[words] : words;
    this.values = values;
  }
}
