import { errorTexts } from './error-texts.ts';
import { ExplainedError } from './explained-error.ts';
import { type Language, screenTextIn, type Text } from './text.ts';

/**
 * The message for any error. If the app has no words for it, the server's own are used. Otherwise it is "Something went
 * wrong", or the text that the caller gives.
 */
export function errorText(
  language: Language,
  error: unknown,
  otherwise: Text = errorTexts['errors.generic'],
): string {
  const t = screenTextIn(language);
  const generic = t(otherwise);
  if (!(error instanceof ExplainedError)) return generic;
  const { text, values, body } = error;
  const message = t(text, values);
  if (!message.includes('{')) return message;
  return body?.detail || fillAll(message, { ...body?.extras, ...body?.meta }) || body?.title || generic;
}

/**
 * The text with its placeholders filled; undefined if a value is missing, as the server's own words are better than half a
 * sentence.
 */
function fillAll(template: string, values: Readonly<Record<string, unknown>>): string | undefined {
  let complete = true;
  const filled = template.replace(/\{(\w+)\}/g, (_placeholder, name: string) => {
    const value = values[name];
    complete &&= ['string', 'number', 'boolean'].includes(typeof value);
    return String(value);
  });
  return complete ? filled : undefined;
}

/** Whether an error has words for the user. Any other error is a fault of the app. */
export function isExpected(error: unknown): boolean {
  return error instanceof ExplainedError;
}
