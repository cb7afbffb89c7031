import { Hono, type MiddlewareHandler } from 'hono';
import { required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import type { MemberCall, OpenCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { devicesCalled, orderAgainst, ownNameOf } from './devices.ts';
import { explainMissingSession } from './ended-session.ts';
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
export function membersOnly(context: ServerContext): MiddlewareHandler<OpenCall> {
  return async (c, next) => {
    if (!c.get('member')) {
      // A device that unlocks without the server has no session, but must still learn that it was shut out, or that the
      // password it went by is another one now.
      const known = await devicesCalled(context.database, c.req.header('x-device-id'));
      const shutOut = known.find(({ revokedAt }) => revokedAt !== null);
      throw shutOut ? orderAgainst(shutOut) : await explainMissingSession(context, known);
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
