/*
 * Takes in and hands out the secret of one item of a case. PUT checks the value, seals it with
 * `key` and stores it; GET notes the look, unseals the value and sends it. Both find the item
 * through `itemIn` and work on its row inside `inShop`. PUT goes by the rights that
 * `withHeldRights` returns, GET by those of the asking member.
 */
import { type Context, Hono } from 'hono';
import { secretTypes } from '#core/codes/devices.ts';
import { required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { text } from '#core/l10n/text.ts';
import { type Member, may, requireRights } from '../accounts/member.ts';
import { repairSeenBy } from '../cases/may-see-repair.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { seal, unseal } from '../http/seal.ts';
import { inShop } from '../in-shop.ts';
import { noteLook } from '../store/note-look.ts';
import { withHeldRights } from '../sync/rights/held-rights.ts';
import { ownerOf } from './file-owners.ts';

const path = '/cases/:case/items/:item/secret';
const invalidCode = text('Code invalide.', 'Invalid code.', 'رمز غير صالح.');

/**
 * Stores the codes that unlock customers' devices. The shop's devices only learn that there is a code, until a member
 * asks for it.
 */
export function itemSecretCalls(context: ServerContext): Hono<MemberCall> {
  const { database, key } = context;
  async function itemIn(c: Context<MemberCall>, member: Member): Promise<string> {
    const { id, caseId } = await ownerOf(database, member, 'case_item', c.req.param('item') ?? null);
    // Without this, the id of an item would also work under the address of another case.
    if (caseId !== c.req.param('case')) throw new Refusal(404, 'not_found');
    return id;
  }

  return new Hono<MemberCall>()
    .put(path, async (c) => {
      const member = c.get('member');
      // The code may have been typed offline by another member of the device.
      const typists = await withHeldRights(database, member, context.now());
      if (!may(typists, 'cases.create') && !may(typists, 'cases.edit')) throw new Refusal(403, 'forbidden');
      const caseItemId = await itemIn(c, typists);
      const body = await jsonBody(c);
      const secretType = required(body, 'type', 'text');
      const value = required(body, 'value', 'text');
      // One digit and three to eight more, so `1-2-3-6` passes and `1-2-3` does not. Only the type
      // `pattern` is held to this; other types just need a value that is not empty.
      const isPattern = /^[1-9](-[1-9]){3,8}$/.test(value);
      if (!secretTypes.has(secretType) || !value || (secretType === 'pattern' && !isPattern)) {
        throw invalid({ value: invalidCode });
      }
      // `updatedBy` is the member who sends the code, even if the right to do so came from
      // `typists`.
      const secret = { secretType, ciphertext: seal(value, key), updatedBy: member.userId };
      await inShop(context, member.tenantId, async (shop) => {
        const [known] = await shop.find(itemSecrets, sql`case_item_id = ${caseItemId}`);
        // A second PUT replaces the value in the same row, and `createdBy` stays as it was.
        if (known) await shop.update(itemSecrets, known.id, secret);
        else await shop.create(itemSecrets, { ...secret, caseItemId, createdBy: member.userId });
      });
      return c.body(null, 204);
    })
    .get(path, async (c) => {
      requireRights(c.get('member'), 'cases.view_secrets');
      await repairSeenBy(database, c.get('member'), c.req.param('case'));
      const caseItemId = await itemIn(c, c.get('member'));
      // The look is written in the transaction that reads the code. If noting it fails, the error
      // ends the call before anything is sent. Where there is no code, nothing is noted and the
      // answer is 404.
      const secret = await inShop(context, c.get('member').tenantId, async (shop) => {
        const [known] = await shop.find(itemSecrets, sql`case_item_id = ${caseItemId}`);
        if (!known) return undefined;
        await shop.update(itemSecrets, known.id, { lastViewedAt: shop.now });
        const looked = { action: 'case_item.secret_viewed', subjectType: 'case_item', subjectId: caseItemId };
        await noteLook(shop.tx, c.get('member'), shop.now, looked);
        return known;
      });
      if (!secret) throw new Refusal(404, 'not_found');
      // The answer holds the code in plain text, so no cache on the way may keep it.
      c.header('cache-control', 'no-store');
      return c.json({ data: { type: secret.secretType, value: unseal(secret.ciphertext, key) } });
    });
}
