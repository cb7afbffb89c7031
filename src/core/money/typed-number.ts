/** What somebody typed where a number belongs: that number, nothing, or a text that is none. */
export type TypedNumber = number | undefined | 'invalid';

/** The number, where one was typed: `numberIn(form.amount) ?? 0`. */
export function numberIn(typed: TypedNumber): number | undefined {
  return typed === 'invalid' ? undefined : typed;
}
