/*
 * Answers the call that takes a part out of the catalogue by setting isActive to false, so the row
 * and its history stay. The checks run in a fixed order: the member's right, the part's existence,
 * the confirmation, and then the stock that the member has seen. Only after them is anything
 * written.
 */
import { Hono } from 'hono';
import { parts } from '#core/db/tables/parts.ts';
import { requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { requireSeen } from '../http/require-seen.ts';
import { inShop } from '../in-shop.ts';
import { partObject } from './part-object.ts';
import { stillInStock } from './texts.ts';

/** Removes a part from the catalogue. If there are pieces left, the member has to confirm that. */
export function partDeactivationCall(context: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().post('/parts/:id/deactivate', async (c) => {
    const member = c.get('member');
    requireRights(member, 'parts.manage');
    const id = c.req.param('id');
    const body = await jsonBody(c);
    const data = await inShop(context, member.tenantId, async (shop) => {
      const part = await shop.read(parts, id);
      if (!part || part.deletedAt !== null) throw new Refusal(404, 'not_found');
      // Parts whose stock is not counted need no confirmation, whatever their qtyCache says. Only
      // a literal true confirms.
      if (part.trackStock && part.qtyCache > 0 && body.confirm !== true)
        throw invalid({ confirm: stillInStock });
      requireSeen(body, { stock: part.qtyCache });
      await shop.updateIfChanged(parts, part, { isActive: false, updatedBy: member.userId });
      // Read after the update, so the answer already shows the part as inactive.
      return partObject(shop, member, id);
    });
    return c.json({ data });
  });
}
