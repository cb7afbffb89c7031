import { errorTexts } from './error-texts.ts';
import { ExplainedError } from './explained-error.ts';
import { type Language, screenTextIn, type Text } from './text.ts';

/**
 * The message for anything that was caught. What the app cannot word itself is said in the server's words; an error
 * that describes nothing gives "Something went wrong", or what the caller says of such a failure.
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

/** The text with every placeholder filled, or nothing: half a sentence would be worse than the server's own words. */
function fillAll(template: string, values: Readonly<Record<string, unknown>>): string | undefined {
  let complete = true;
  const filled = template.replace(/\{(\w+)\}/g, (_placeholder, name: string) => {
    const value = values[name];
    complete &&= ['string', 'number', 'boolean'].includes(typeof value);
    return String(value);
  });
  return complete ? filled : undefined;
}

/** Whether an error has words of its own. One that has none is a fault of the app. */
export function isExpected(error: unknown): boolean {
  return error instanceof ExplainedError;
}
