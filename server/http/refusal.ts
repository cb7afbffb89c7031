import type { ErrorHandler } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { InvalidAnswerError } from '#core/data/json-fields.ts';
import { languageCodeOf, type Text, textIn } from '#core/l10n/text.ts';

interface Details {
  /** What the log of a device is told, or what its user reads: a text answers in their language. */
  detail?: string | Text;
  /** What is wrong with which field. The app shows these as they come, so a text answers in its language. */
  errors?: Record<string, string | Text | { message: string; code?: string }[]>;
  meta?: Record<string, unknown>;
}

/**
 * A request that the server does not carry out, and why.
 *
 *     throw new Refusal(422, 'pin_invalid', { meta: { attempts_left: 2 } });
 */
export class Refusal extends Error {
  override name = 'Refusal';
  readonly status: ContentfulStatusCode;
  readonly code: string;
  readonly details: Details;

  constructor(status: ContentfulStatusCode, code: string, details: Details = {}) {
    super(code);
    this.status = status;
    this.code = code;
    this.details = details;
  }
}

/** A form with faults in its fields: `throw invalid({ name: required })`. */
export function invalid(errors: NonNullable<Details['errors']>): Refusal {
  return new Refusal(422, 'validation_failed', { errors });
}

/** Answers refusals in the one form that the app reads; anything unforeseen is a fault of this server. */
export const answerError: ErrorHandler = (thrown, c) => {
  // A request that lacks a field, or has another kind of value there.
  const isMalformed = thrown instanceof InvalidAnswerError;
  const error = isMalformed ? new Refusal(422, 'validation_failed', { detail: thrown.message }) : thrown;
  if (!(error instanceof Refusal)) {
    console.error(error);
    return c.json({ code: 'server_error', status: 500 }, 500);
  }
  const { status, code, details } = error;
  const t = textIn(languageCodeOf(c.req.header('accept-language')));
  const errors = Object.entries(details.errors ?? {}).map(([field, faults]) => {
    if (Array.isArray(faults)) return [field, faults];
    return [field, [{ message: typeof faults === 'string' ? faults : t(faults) }]];
  });
  const retryAfter = details.meta?.retry_after;
  if (retryAfter !== undefined) c.header('retry-after', String(retryAfter));
  const detail = typeof details.detail === 'object' ? t(details.detail) : details.detail;
  return c.json(
    { ...details, detail, code, status, ...(errors.length > 0 && { errors: Object.fromEntries(errors) }) },
    status,
  );
};
