import { type ErrorKey, errorTexts } from './error-texts.ts';
import type { Text, TextValues } from './text.ts';

/**
 * A failure that people can do something about, with the words that tell them: a text of the catalogue, or the feature's
 * own. Whatever shows errors shows it; no screen has to know the class.
 *
 *     export class RegisterClosed extends ExplainedError {
 *       override name = 'RegisterClosed';
 *       constructor() {
 *         super('RegisterClosed', 'errors.cash_session_required.detail');
 *       }
 *     }
 */
export class ExplainedError extends Error {
  readonly text: Text;
  readonly values: TextValues;

  /** The message is for the log. */
  constructor(message: string, words: ErrorKey | Text, values: TextValues = {}) {
    super(message);
    this.text = typeof words === 'string' ? errorTexts[words] : words;
    this.values = values;
  }
}
