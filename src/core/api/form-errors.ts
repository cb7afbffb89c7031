import { ApiError } from './api-error.ts';

/**
 * What the server says of each field that it refuses, by the field's name: `phone`, `items.0.price`. Nothing when the
 * error is about something else.
 */
export function refusedFields(error: unknown): ReadonlyMap<string, string> | undefined {
  const errors = error instanceof ApiError && error.kind === 'validation' ? error.body?.errors : undefined;
  const refused = Object.entries(errors ?? {}).flatMap(([name, [first]]): [string, string][] =>
    first?.message ? [[name, first.message]] : [],
  );
  return refused.length > 0 ? new Map(refused) : undefined;
}

/** What the server says of a form's fields, and what it says beside them. */
interface FormErrors<F extends string> {
  readonly fields: Readonly<Partial<Record<F, string>>>;
  readonly others: readonly string[];
}

/**
 * The refusals of single fields in an error; nothing when it is about something else. A field of a part of a record
 * (`items.0.price`) belongs to the longest name that the form knows (`items`).
 *
 *     const refused = formErrors(error, ['phone', 'password']);
 */
export function formErrors<F extends string>(error: unknown, known: readonly F[]): FormErrors<F> | undefined {
  const errors = error instanceof ApiError && error.kind === 'validation' ? error.body?.errors : undefined;
  if (!errors || Object.keys(errors).length === 0) return undefined;
  const fields: Partial<Record<F, string>> = {};
  const others = new Set<string>();
  for (const [name, [first]] of Object.entries(errors)) {
    if (!first?.message) continue;
    const field = fieldOf(name, known);
    if (field) fields[field] ??= first.message;
    else others.add(first.message);
  }
  return { fields, others: [...others] };
}

function fieldOf<F extends string>(name: string, known: readonly F[]): F | undefined {
  const parts = name.split('.');
  for (let length = parts.length; length > 0; length--) {
    const field = known.find((candidate) => candidate === parts.slice(0, length).join('.'));
    if (field) return field;
  }
  return undefined;
}
