import type { Context } from 'hono';
import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';

/** A request's JSON, whose fields `required` and `optional` read. Without any it has no fields. */
export async function jsonBody(c: Context): Promise<JsonObject> {
  const body: unknown = await c.req.json().catch(() => undefined);
  return objectOf(body);
}
