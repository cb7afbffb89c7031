import { ApiError } from './api-error.ts';

/** The server's objections by field, under the server's names: `phone`, `items.0.price`. Undefined for any other error. */
export function refusedFields(error: unknown): ReadonlyMap<string, string> | undefined {
  const errors = error instanceof ApiError && error.kind === 'validation' ? error.body?.errors : undefined;
  const refused = Object.entries(errors ?? {}).flatMap(([name, [first]]): [string, string][] =>
    first?.message ? [[name, first.message]] : [],
  );
  return refused.length > 0 ? new Map(refused) : undefined;
}

/**
 * The same error with the names that a form has for the fields.
 *
 *     throw withFormNames(error, { 'shop.phones': 'phones' }); // `shop.phones.1` is `phones.1`
 */
export function withFormNames(error: unknown, names: Readonly<Record<string, string>>): unknown {
  if (!(error instanceof ApiError) || !error.body) return error;
  const errors = Object.entries(error.body.errors).map(([field, faults]) => {
    const known = Object.keys(names).find((name) => field === name || field.startsWith(`${name}.`));
    return [known ? names[known] + field.slice(known.length) : field, faults];
  });
  const { kind, code, text } = error;
  const body = { ...error.body, errors: Object.fromEntries(errors) };
  return new ApiError(kind, code, { ...error, body }, text);
}
