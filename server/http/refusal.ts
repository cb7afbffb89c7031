import type { ErrorHandler } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';

interface Details {
  detail?: string;
  /** What is wrong with which field. */
  errors?: Record<string, string | { message: string; code?: string }[]>;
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

/** A form with faults in its fields: `throw invalid({ name: 'Ce champ est obligatoire' })`. */
export function invalid(errors: NonNullable<Details['errors']>): Refusal {
  return new Refusal(422, 'validation_failed', { errors });
}

/** Answers refusals in the one form that the app reads; anything unforeseen is a fault of this server. */
export const answerError: ErrorHandler = (error, c) => {
  if (!(error instanceof Refusal)) {
    console.error(error);
    return c.json({ code: 'server_error', status: 500 }, 500);
  }
  const { status, code, details } = error;
  const errors = Object.entries(details.errors ?? {}).map(([field, faults]) => [
    field,
    typeof faults === 'string' ? [{ message: faults }] : faults,
  ]);
  const retryAfter = details.meta?.retry_after;
  if (retryAfter !== undefined) c.header('retry-after', String(retryAfter));
  return c.json(
    { ...details, code, status, ...(errors.length > 0 && { errors: Object.fromEntries(errors) }) },
    status,
  );
};
