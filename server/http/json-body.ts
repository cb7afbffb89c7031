import type { Context } from 'hono';
import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';

/** The JSON object of a request, whose fields are read by `required` and `optional`. Empty if there is no body. */
export async function jsonBody(c: Context): Promise<JsonObject> {
  return objectOf(await c.req.json().catch(() => undefined));
}
