import { isJsonObject, type JsonObject } from './json.ts';

/** An answer without a required field, or with the wrong kind of value in it. None of it is used. */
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

/** A field that may be missing or null. Throws for any other kind of value. */
export function optional<K extends keyof Kinds>(
  object: JsonObject,
  field: string,
  kind: K,
): Kinds[K] | undefined {
  return object[field] === undefined || object[field] === null ? undefined : required(object, field, kind);
}

/** An answer that must be an object: `api.call({ path, read: asObject })`. Use `objectOf` where it may be missing. */
export function asObject(value: unknown): JsonObject {
  if (!isJsonObject(value)) throw new InvalidAnswerError('expected an object');
  return value;
}
