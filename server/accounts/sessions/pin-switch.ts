/*
 * Lets a device change its member by PIN and answers with a new session. The call needs a
 * signed-in member, whose token names the device and the shop. It checks the device, then the
 * chosen member, then the PIN, and only then writes.
 */
import { Hono } from 'hono';
import { readTexts } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { devices } from '#core/db/tables/devices.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { inShop } from '../../in-shop.ts';
import { checkPin } from '../own-account/pins.ts';
import { mayWork, staffWhere } from '../staff.ts';
import { openSession } from './sessions.ts';

/**
 * Switches to another member by PIN. On a device that members share, any of them can do so, elsewhere only the device's
 * own.
 */
export function pinSwitchCall(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;
  return new Hono<MemberCall>().post('/auth/switch', async (c) => {
    const { tenantId, deviceId, userId: present } = c.get('member');
    const body = await jsonBody(c);
    const userId = required(body, 'user_id', 'text');
    const device = await database.first(sql`SELECT * FROM ${devices} WHERE id = ${deviceId}`, devices);
    if (!device) throw new Refusal(404, 'not_found');
    if (userId !== present) {
      if (!device.isSharedCounter) throw new Refusal(403, 'device_not_shared');
      const allowed = device.allowedUserIds === null || readTexts(device.allowedUserIds).includes(userId);
      if (!allowed) throw new Refusal(403, 'forbidden');
    }
    // Looks only within the caller's shop, so an id from another shop gets the same answer as an
    // unknown one.
    const [staff] = await staffWhere(database, sql`user.id = ${userId} AND shop.id = ${tenantId}`);
    if (!staff || !mayWork(staff, now())) throw new Refusal(404, 'not_found');
    // Comes after the other checks, so a switch refused by them costs no attempt, and before the
    // transaction below, whose rollback therefore cannot undo what it records.
    await checkPin(context, userId, required(body, 'pin', 'text'));
    // The device's member and the new session change together or not at all.
    const session = await inShop(context, tenantId, async (shop) => {
      await shop.update(devices, deviceId, { userId, lastSeenAt: now() });
      return openSession(shop.tx, context, staff, device);
    });
    return c.json(session);
  });
}
