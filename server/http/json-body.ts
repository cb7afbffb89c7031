import type { Context } from 'hono';
import { isJsonObject, type JsonObject } from '#core/data/json.ts';

/** A request's JSON, whose fields `required` and `optional` read. Without any it has no fields. */
export async function jsonBody(c: Context): Promise<JsonObject> {
  const body: unknown = await c.req.json().catch(() => undefined);
  return isJsonObject(body) ? body : {};
}
