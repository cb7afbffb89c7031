import type { MiddlewareHandler } from 'hono';
import { cors } from 'hono/cors';
import { Refusal } from './refusal.ts';

const loopback = /^https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/** Lets the app's page in, on whatever port of this machine its host serves it. */
export const appOrigins = cors({
  origin: (origin) => (loopback.test(origin) ? origin : null),
  exposeHeaders: ['X-App-Update', 'Retry-After', 'Content-Disposition'],
  maxAge: 600,
});

/**
 * Pages of other sites reach this machine too. They get no answer, and must not get anything done either: not even
 * those whose name was pointed here.
 */
export const noOtherSites: MiddlewareHandler = async (c, next) => {
  const { origin } = new URL(c.req.url);
  if (![origin, c.req.header('origin') ?? origin].every((site) => loopback.test(site))) {
    throw new Refusal(403, 'forbidden');
  }
  await next();
};
