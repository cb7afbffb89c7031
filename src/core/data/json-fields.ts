import { isJsonObject, type JsonObject } from './json.ts';

/** An answer that lacks a field, or has another kind of value there. Nothing of it can be trusted. */
export class InvalidAnswerError extends Error {
  override name = 'InvalidAnswerError';
}

interface Kinds {
  text: string;
  number: number;
  flag: boolean;
  object: JsonObject;
  list: readonly unknown[];
}

const tests: { [K in keyof Kinds]: (value: unknown) => value is Kinds[K] } = {
  text: (value) => typeof value === 'string',
  number: (value) => typeof value === 'number',
  flag: (value) => typeof value === 'boolean',
  object: isJsonObject,
  list: (value) => Array.isArray(value),
};

/** A field that must be there: `required(answer, 'next_cursor', 'text')`. */
export function required<K extends keyof Kinds>(object: JsonObject, field: string, kind: K): Kinds[K] {
  const value = object[field];
  if (!tests[kind](value)) throw new InvalidAnswerError(`${field}: expected a ${kind}`);
  return value;
}

/** A field that may be absent or null, but nothing else than what it should be. */
export function optional<K extends keyof Kinds>(
  object: JsonObject,
  field: string,
  kind: K,
): Kinds[K] | undefined {
  return object[field] === undefined || object[field] === null ? undefined : required(object, field, kind);
}

/** An answer that must be an object: `asObject(await api.call(…))`. What may be missing is read by `objectOf`. */
export function asObject(value: unknown): JsonObject {
  if (!isJsonObject(value)) throw new InvalidAnswerError('expected an object');
  return value;
}
