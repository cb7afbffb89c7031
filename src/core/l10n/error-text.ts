import { useMemo } from 'react';
import { type ErrorKey, errorTexts } from './error-texts.ts';
import { ExplainedError } from './explained-error.ts';
import { useLanguage } from './language.ts';
import { type Language, type Text, textIn } from './text.ts';

/** What a refusal of the server must tell about itself to be worded, beside the server's own words. */
export interface DescribedError {
  readonly catalogueKey: ErrorKey;
  readonly body?: {
    readonly title?: string | undefined;
    readonly detail?: string | undefined;
    /** Values for the text's placeholders; `meta` wins over `extras`. */
    readonly extras: Readonly<Record<string, unknown>>;
    readonly meta: Readonly<Record<string, unknown>>;
  };
}

/** Codes whose message stands elsewhere than under their own name. */
const keysByCode = new Map<string, ErrorKey>([
  ['device_revoked', 'errors.client.device_revoked'],
  ['device_mismatch', 'errors.client.device_mismatch'],
  ['app_update_required', 'errors.client.update_required'],
  ['app_version_unsupported', 'errors.client.update_required'],
  ['validation_failed', 'errors.client.validation_failed'],
  ['rate_limited', 'errors.too_many_requests'],
  ['permission_denied', 'errors.forbidden'],
  ['token_expired', 'errors.unauthenticated'],
  ['version_conflict', 'errors.conflict'],
  ['server_error', 'errors.server'],
]);

/** Where the message for a server's error code stands, if the app has one. */
export function errorDetailKey(code: string): ErrorKey | undefined {
  return keysByCode.get(code) ?? [`errors.${code}.detail`, `errors.${code}`].find(isErrorKey);
}

/**
 * The message for anything that was caught. What the app cannot word itself is said in the server's words; an error
 * that describes nothing gives "Something went wrong", or what the caller says of such a failure.
 */
export function errorText(
  language: Language,
  error: unknown,
  otherwise: Text = errorTexts['errors.generic'],
): string {
  const t = textIn(language);
  const generic = t(otherwise);
  if (error instanceof ExplainedError) return t(error.text, error.values);
  if (!isDescribed(error)) return generic;
  const { catalogueKey, body } = error;
  const message = t(errorTexts[catalogueKey]);
  if (!message.includes('{')) return message;
  return body?.detail || fillAll(message, { ...body?.extras, ...body?.meta }) || body?.title || generic;
}

/**
 * Words errors in the current language.
 *
 *     const errorText = useErrorText();
 *     catch (error) { setMessage(errorText(error)); }
 */
export function useErrorText(): (error: unknown, otherwise?: Text) => string {
  const language = useLanguage();
  return useMemo(() => (error, otherwise) => errorText(language, error, otherwise), [language]);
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

function isErrorKey(key: string): key is ErrorKey {
  return Object.hasOwn(errorTexts, key);
}

/** Whether an error has words of its own. One that has none is a fault of the app. */
export function isExpected(error: unknown): boolean {
  return error instanceof ExplainedError || isDescribed(error);
}

function isDescribed(error: unknown): error is DescribedError {
  return error instanceof Object && 'catalogueKey' in error && isErrorKey(String(error.catalogueKey));
}
