/*
 * Connects devices to the change messages of their shop over plain HTTP calls. A device asks where
 * the socket is, opens it, and then has its subscription signed with the id that the socket gave
 * it, so the socket must be open before `/broadcasting/auth` can succeed. After other requests, a
 * middleware compares the shops' stored versions with those already announced and nudges the
 * listeners.
 */
import { Hono, type MiddlewareHandler } from 'hono';
import { required } from '#core/data/json-fields.ts';
import { integer, uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import type { MemberCall, OpenCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { shopVersions } from '../store/server-tables.ts';
import { appKey, channelOf, nudgeEvent } from './shop-channels.ts';

/** Lets devices connect to the socket that tells them about changes. */
export function realtimeCalls({ channels }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>()
    .get('/sync/realtime', (c) => {
      const { hostname: host, port } = new URL(c.req.url);
      const channel = channelOf(c.get('member'));
      // `URL.port` is an empty string when the address uses its scheme's default port. The
      // fallback then gives 80, while an address with `:8080` gives 8080.
      const where = { key: appKey, host, port: Number(port || 80), scheme: 'http' };
      return c.json({ data: { enabled: true, ...where, channel, event: nudgeEvent } });
    })
    .post('/broadcasting/auth', async (c) => {
      const body = await jsonBody(c);
      const socketId = required(body, 'socket_id', 'text');
      const channel = required(body, 'channel_name', 'text');
      return c.json({ auth: channels.authorize(c.get('member'), socketId, channel) });
    });
}

/** Tells the shop's other devices when a request has changed shared rows. */
export function nudgeOthers({ database, channels }: ServerContext): MiddlewareHandler<OpenCall> {
  // The highest version announced for each shop. It lives in memory, so after a restart the first
  // change request may repeat a nudge.
  const told = new Map<string, number>();
  return async (c, next) => {
    await next();
    // Runs after the handler, so the versions read below include its writes. Without listeners
    // there is nobody to tell, and the query would get an empty list.
    if (c.req.method === 'GET' || channels.shops.length === 0) return;
    const versions = await database.all(
      sql`SELECT * FROM ${shopVersions} WHERE tenant_id IN ${channels.shops}`,
      { tenantId: uuid(), version: integer() },
    );
    for (const { tenantId, version } of versions) {
      // With 7 already told, a request that changed nothing reads 7 again and stays silent, while
      // 8 goes out. Nothing is awaited between this check and the `set`, so two requests that
      // overlap do not both announce 8.
      if (version <= (told.get(tenantId) ?? 0)) continue;
      told.set(tenantId, version);
      // An open call may have no member. The exception is then undefined and no device is left
      // out.
      channels.nudge(tenantId, version, c.get('member')?.deviceId);
    }
  };
}
