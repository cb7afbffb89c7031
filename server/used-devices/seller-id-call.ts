import { Hono } from 'hono';
import { isoText } from '#core/data/json-values.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { insert } from '#core/db/write.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { ownerOf } from '../files/file-owners.ts';
import { auditEvents } from '../store/server-tables.ts';

/** Shows the number of a seller's identity document, and records in the shop's journal who looked at it. */
export function sellerIdCall({ database, now }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().get('/used-devices/:id/seller-id', async (c) => {
    const member = c.get('member');
    const { id: subjectId } = await ownerOf(database, member, 'used_device', c.req.param('id'));
    const device = (await database.first(
      sql`SELECT * FROM ${usedDevices} WHERE id = ${subjectId}`,
      usedDevices,
    ))!;
    if (device.sellerIdNumber) {
      const { tenantId, userId, deviceId } = member;
      const looked = { action: 'used_device.seller_id_viewed', subjectType: 'used_device', subjectId };
      const at = now();
      await database.run(
        insert(auditEvents, { id: newId(at), tenantId, userId, deviceId, ...looked, occurredAt: at }),
      );
    }
    return c.json({
      seller_id_type: device.sellerIdType,
      seller_id_number: device.sellerIdNumber,
      seller_data_purged_at: isoText(device.sellerDataPurgedAt),
    });
  });
}
