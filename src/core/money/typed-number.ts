import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';

/** What somebody typed where a number belongs: that number, nothing, or a text that is none. */
export type TypedNumber = number | undefined | 'invalid';

/** The number, where one was typed: `numberIn(form.amount) ?? 0`. */
export function numberIn(typed: TypedNumber): number | undefined {
  return typed === 'invalid' ? undefined : typed;
}

/** One of a form that was kept. What could not be read is asked for again: as nothing, it would be a price of 0. */
export function keptNumber(stored: JsonObject, field: string): TypedNumber {
  return stored[field] === 'invalid' ? 'invalid' : optional(stored, field, 'number');
}
