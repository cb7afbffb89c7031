/*
 * Answers a request for the identity document number of one device's seller. The device is first
 * resolved for the asking member, then read, then the look is noted, and only then is the answer
 * sent.
 */
import { Hono } from 'hono';
import { isoText } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { ownerOf } from '../files/file-owners.ts';
import { noteLook } from '../store/note-look.ts';

/** Shows the number of a seller's identity document, and records in the shop's journal who looked at it. */
export function sellerIdCall({ database, now }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().get('/used-devices/:id/seller-id', async (c) => {
    const member = c.get('member');
    const { id: subjectId } = await ownerOf(database, member, 'used_device', c.req.param('id'));
    // The query itself does not ask whose device it is, so ownerOf must come first and supply the
    // id.
    const device = (await database.first(
      sql`SELECT * FROM ${usedDevices} WHERE id = ${subjectId}`,
      usedDevices,
    ))!;
    // Without a number there is nothing to see, so no look is noted. The note is awaited: if it
    // fails, the number is not sent.
    if (device.sellerIdNumber) {
      const looked = { action: 'used_device.seller_id_viewed', subjectType: 'used_device', subjectId };
      await noteLook(database, member, now(), looked);
    }
    return c.json({
      seller_id_type: device.sellerIdType,
      seller_id_number: device.sellerIdNumber,
      seller_data_purged_at: isoText(device.sellerDataPurgedAt),
    });
  });
}
