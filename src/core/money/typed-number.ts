import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';

/** What was typed into a number field: a number, nothing, or a text that is no number. */
export type TypedNumber = number | undefined | 'invalid';

/** The number, if one was typed: `numberIn(form.amount) ?? 0`. */
export function numberIn(typed: TypedNumber): number | undefined {
  return typed === 'invalid' ? undefined : typed;
}

/**
 * The number from a form's draft. Unreadable input stays `invalid`, so that the form asks for it again instead of taking it as
 * 0.
 */
export function keptNumber(stored: JsonObject, field: string): TypedNumber {
  return stored[field] === 'invalid' ? 'invalid' : optional(stored, field, 'number');
}
