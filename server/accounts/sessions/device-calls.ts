/*
 * Serves the calls that list a shop's devices and shut them out. Members see their own devices,
 * while the list of the whole shop needs `users.manage`. Deleting either ends a device's sessions
 * or, with the scope `offline_access`, also marks it as revoked, which `admitDevice` checks at the
 * next sign-in.
 */
import { Hono } from 'hono';
import { optional, required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { devices } from '#core/db/tables/devices.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import { inShop } from '../../in-shop.ts';
import { may, requireRights } from '../member.ts';
import { reasonLength } from '../texts.ts';
import { DEVICE_PAGE, listDevices } from './list-devices.ts';
import { endSessions } from './sessions.ts';

/** Lists the devices that are signed in, and signs them out. */
export function deviceCalls(context: ServerContext): Hono<MemberCall> {
  const { now, channels } = context;
  return new Hono<MemberCall>()
    .get('/me/devices', async (c) => {
      const member = c.get('member');
      return c.json({ data: await listDevices(context, member, sql`device.user_id = ${member.userId}`) });
    })
    .get('/devices', async (c) => {
      requireRights(c.get('member'), 'users.manage');
      const after = sql`device.id > ${c.req.query('cursor') ?? ''}`;
      const data = await listDevices(context, c.get('member'), after);
      // A full page may have a successor, so its last id becomes the cursor. If the devices end
      // exactly there, the next page is empty.
      return c.json({ data, next_cursor: data.length === DEVICE_PAGE ? data.at(-1)!.id : null });
    })
    .delete('/devices/:id', async (c) => {
      const member = c.get('member');
      const id = c.req.param('id');
      const body = await jsonBody(c);
      const revokes = required(body, 'scope', 'text') === 'offline_access';
      const reason = optional(body, 'reason', 'text')?.trim() || null;
      if (reason && reason.length > 200) throw invalid({ reason: reasonLength });
      await inShop(context, member.tenantId, async (shop) => {
        const { tx } = shop;
        const device = await shop.read(devices, id);
        if (!device) throw new Refusal(404, 'not_found');
        // Members may sign out their own devices without any right, but revoking needs
        // `users.manage` even for one's own.
        const isOwn = device.userId === member.userId && !revokes;
        if (!isOwn && !may(member, 'users.manage')) throw new Refusal(403, 'forbidden');
        if (!revokes) {
          // The changed row makes the device sync at once, and so learn that it is signed out.
          await shop.resend(devices, id);
          return endSessions(tx, sql`device_id = ${id}`);
        }
        await endSessions(tx, sql`device_id = ${id}`);
        // `admitDevice` refuses a revoked device to everybody but an owner, and `wipeRequested`
        // travels with that refusal.
        await shop.update(devices, id, {
          revokedAt: now(),
          revokedBy: member.userId,
          revokeReason: reason,
          wipeRequested: body.wipe === true,
        });
      });
      // Runs only once the work in the shop has succeeded, so a refused request leaves the
      // device's channel alone.
      channels.dismiss(id);
      return c.body(null, 204);
    });
}
