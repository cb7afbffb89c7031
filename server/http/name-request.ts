import type { MiddlewareHandler } from 'hono';

/**
 * Says in each answer which request it belongs to. So the app never takes what somebody on the way has kept of an earlier one
 * for the answer to this one.
 */
export const nameRequest: MiddlewareHandler = async (c, next) => {
  await next();
  const id = c.req.header('idempotency-key');
  if (id) c.header('idempotency-key', id);
};
