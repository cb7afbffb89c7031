import { type ErrorKey, errorTexts } from './error-texts.ts';
import type { Text, TextValues } from './text.ts';

interface RefusalBody {
  readonly title?: string | undefined;
  readonly detail?: string | undefined;
  /** Values for the text's placeholders; `meta` wins over `extras`. */
  readonly extras: Readonly<Record<string, unknown>>;
  readonly meta: Readonly<Record<string, unknown>>;
}

/**
 * A failure that people can do something about, with the words that tell them: one of `errorTexts`, or the feature's
 * own. Whatever shows errors shows it; no screen has to know the class.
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
  /** What the server says itself, where it refused. */
  readonly body?: RefusalBody;

  /** The message is for the log. */
  constructor(message: string, words: ErrorKey | Text, values: TextValues = {}) {
    super(message);
    this.text = typeof words === 'string' ? errorTexts[words] : words;
    this.values = values;
  }
}
