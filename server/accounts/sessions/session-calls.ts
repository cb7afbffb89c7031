import { Hono, type MiddlewareHandler } from 'hono';
import { required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import type { MemberCall, OpenCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { orderAgainst, ownNameOf, shutOutDevice } from './devices.ts';
import { endSessions, memberWith, renewSession } from './sessions.ts';

/** Finds out who makes a call, if the request carries a token. */
export function whoAsks(context: ServerContext): MiddlewareHandler<OpenCall> {
  return async (c, next) => {
    const token = /^Bearer (.+)$/i.exec(c.req.header('authorization') ?? '')?.[1];
    const member = token === undefined ? undefined : await memberWith(context, token);
    const ownDeviceId = member && ownNameOf(member, c.req.header('x-device-id'));
    c.set('member', member && { ...member, ownDeviceId });
    await next();
  };
}

/** Refuses all calls that are mounted after it unless a member is signed in. */
export function membersOnly({ database }: ServerContext): MiddlewareHandler<OpenCall> {
  return async (c, next) => {
    if (!c.get('member')) {
      // A device that unlocks without the server has no session, but must still learn that it was shut out.
      const device = await shutOutDevice(database, c.req.header('x-device-id'));
      throw device ? orderAgainst(device) : new Refusal(401, 'unauthenticated');
    }
    await next();
  };
}

export function renewalCall(context: ServerContext): Hono<OpenCall> {
  return new Hono<OpenCall>().post('/auth/refresh', async (c) => {
    const token = required(await jsonBody(c), 'refresh_token', 'text');
    return c.json(await renewSession(context, token));
  });
}

export function signOutCall({ database }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().post('/auth/logout', async (c) => {
    const { userId, deviceId } = c.get('member');
    await endSessions(database, sql`user_id = ${userId} AND device_id = ${deviceId}`);
    return c.body(null, 204);
  });
}
