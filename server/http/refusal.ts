import type { ErrorHandler } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { InvalidAnswerError } from '#core/data/json-fields.ts';
import type { ExplainedCode } from '#core/l10n/refusal-texts.ts';
import { languageCodeOf, type Text, textIn } from '#core/l10n/text.ts';

interface Details {
  /** Goes to the device's log, or is shown to the user. A `Text` is sent in their language. */
  detail?: string | Text;
  /** The errors by field. The app shows them as they are, so a `Text` is sent in the user's language. */
  errors?: Record<string, string | Text | { message: string; code?: string }[]>;
  meta?: Record<string, unknown>;
}

/**
 * Every refusal has its words in `refusal-texts.ts`, but for those of an import, which bring them along, and those that only
 * programs read.
 */
export type RefusalCode =
  ExplainedCode | `import_${string}` | 'cursor_invalid' | 'range_not_satisfiable' | 'upload_complete';

/**
 * An error that the server answers on purpose, with a code that the app knows.
 *
 *     throw new Refusal(422, 'pin_invalid', { meta: { attempts_left: 2 } });
 */
export class Refusal extends Error {
  override name = 'Refusal';
  readonly status: ContentfulStatusCode;
  readonly code: RefusalCode;
  readonly details: Details;

  constructor(status: ContentfulStatusCode, code: RefusalCode, details: Details = {}) {
    super(code);
    this.status = status;
    this.code = code;
    this.details = details;
  }
}

/** Refuses a form because of errors in its fields: `throw invalid({ name: fieldRequired })`. */
export function invalid(errors: NonNullable<Details['errors']>): Refusal {
  return new Refusal(422, 'validation_failed', { errors });
}

/** Sends refusals in the form that the app reads. Unexpected errors are logged and sent as a server error. */
export const answerError: ErrorHandler = (thrown, c) => {
  // A field is missing or has the wrong type.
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
