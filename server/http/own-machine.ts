import type { MiddlewareHandler } from 'hono';
import { cors } from 'hono/cors';
import { Refusal } from './refusal.ts';

const loopback = /^https?:\/\/(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/;

/** Lets the app's page call this server, on whatever port of this machine the page is served. */
export const appOrigins = cors({
  origin: (origin) => (loopback.test(origin) ? origin : null),
  exposeHeaders: ['X-App-Update', 'Retry-After', 'Content-Disposition', 'Idempotency-Key'],
  maxAge: 600,
});

/**
 * Refuses requests from other websites, which a browser on this machine could send. That includes websites whose domain
 * name points to this machine.
 */
export const noOtherSites: MiddlewareHandler = async (c, next) => {
  const { origin } = new URL(c.req.url);
  if (![origin, c.req.header('origin') ?? origin].every((site) => loopback.test(site))) {
    throw new Refusal(403, 'forbidden');
  }
  await next();
};
