import { Hono } from 'hono';
import { optional, required } from '#core/data/json-fields.ts';
import { isoText } from '#core/data/json-values.ts';
import { outer } from '#core/db/rows.ts';
import { columnsOf, every, sql } from '#core/db/sql.ts';
import { devices } from '#core/db/tables/devices.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import { inShop } from '../../in-shop.ts';
import { deviceVisits, sessions } from '../../store/server-tables.ts';
import { type Member, may, requireRights } from '../member.ts';
import { reasonLength } from '../texts.ts';
import { endSessions } from './sessions.ts';

const PAGE = 100;

/** The devices that are signed in, and how somebody takes that away from one. */
export function deviceCalls(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;
  return new Hono<MemberCall>()
    .get('/me/devices', async (c) => {
      const member = c.get('member');
      return c.json({ data: await listed(member, sql`device.user_id = ${member.userId}`) });
    })
    .get('/devices', async (c) => {
      requireRights(c.get('member'), 'users.manage');
      const data = await listed(c.get('member'), sql`device.id > ${c.req.query('cursor') ?? ''}`);
      return c.json({ data, next_cursor: data.length === PAGE ? data.at(-1)!.id : null });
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
        const isOwn = device.userId === member.userId && !revokes;
        if (!isOwn && !may(member, 'users.manage')) throw new Refusal(403, 'forbidden');
        if (!revokes) return endSessions(tx, sql`device_id = ${id}`);
        // Its sessions end but stay, so that the device can be told why.
        const ended = { accessExpiresAt: now(), refreshExpiresAt: now() };
        await tx.run(update(sessions, ended, sql`device_id = ${id}`));
        await shop.update(devices, id, {
          revokedAt: now(),
          revokedBy: member.userId,
          revokeReason: reason,
          wipeRequested: body.wipe === true,
        });
      });
      return c.body(null, 204);
    });

  async function listed(member: Member, condition: ReturnType<typeof sql>) {
    const rows = await database.all(
      sql`SELECT ${columnsOf(devices, 'device')}, ${columnsOf(users, 'user')}, ${columnsOf(deviceVisits, 'visit')}
          FROM ${devices} device
          LEFT JOIN ${users} user ON user.id = device.user_id
          LEFT JOIN ${deviceVisits} visit ON visit.device_id = device.id
          WHERE ${every(
            sql`device.tenant_id = ${member.tenantId}`,
            sql`device.revoked_at IS NOT NULL OR device.id IN
                (SELECT device_id FROM ${sessions} WHERE refresh_expires_at > ${now()})`,
            condition,
          )}
          ORDER BY device.id LIMIT ${PAGE}`,
      { device: devices, user: outer(users), visit: outer(deviceVisits) },
    );
    return rows.map(({ device, user, visit }) => ({
      id: device.id,
      name: device.name,
      platform: device.platform,
      device_code: device.deviceCode,
      model: device.model,
      user: user && { name: user.name },
      is_shared_counter: device.isSharedCounter,
      is_current: device.id === member.deviceId,
      last_seen_at: isoText(Math.max(device.lastSeenAt ?? 0, visit?.syncedAt ?? 0) || null),
      last_sync_at: isoText(visit?.syncedAt),
      pending_ops_reported: visit?.pendingOps ?? 0,
      revoked_at: isoText(device.revokedAt),
    }));
  }
}
