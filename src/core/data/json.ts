// JSON text in the database comes from this app, the server, and older versions of both. Damaged text, or text of another
// form, reads as empty, so that one bad value never keeps a screen from opening.

export type JsonObject = Readonly<Record<string, unknown>>;

/** The value of a JSON text; undefined if it is empty or no JSON. */
export function readJson(text: string | null | undefined): unknown {
  if (!text) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export function isJsonObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The members of a JSON object; none for anything else. */
export function readObject(text: string | null | undefined): JsonObject {
  const value = readJson(text);
  return isJsonObject(value) ? value : {};
}

/**
 * The elements of a JSON array that `item` can read; none for anything else.
 *
 *     readList(row.compatibleModels, (value) => (isJsonObject(value) ? modelOf(value) : undefined))
 */
export function readList<T>(text: string | null | undefined, item: (value: unknown) => T | undefined): T[] {
  const value = readJson(text);
  if (!Array.isArray(value)) return [];
  return value.map(item).filter((element) => element !== undefined);
}

/** `'["charger","sim"]'` as `['charger', 'sim']` */
export function readTexts(text: string | null | undefined): string[] {
  return readList(text, (value) => (typeof value === 'string' ? value : undefined));
}
