import { ApiError } from './api-error.ts';

/**
 * What the server says of each field that it refuses, by the name it has there: `phone`, `items.0.price`. Nothing when
 * the error is about something else.
 */
export function refusedFields(error: unknown): ReadonlyMap<string, string> | undefined {
  const errors = error instanceof ApiError && error.kind === 'validation' ? error.body?.errors : undefined;
  const refused = Object.entries(errors ?? {}).flatMap(([name, [first]]): [string, string][] =>
    first?.message ? [[name, first.message]] : [],
  );
  return refused.length > 0 ? new Map(refused) : undefined;
}
