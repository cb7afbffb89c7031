import { Hono } from 'hono';
import { readObject } from '#core/data/json.ts';
import { cases } from '#core/db/tables/cases.ts';
import { documentKinds } from '#documents/document-kinds.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { ownerOf } from '../files/file-owners.ts';
import { Refusal } from '../http/refusal.ts';
import { ShopWriter } from '../store/shop-writer.ts';

const printKeys = Object.values(documentKinds).map(({ printKey }) => printKey);

/** Counts the prints of repairs' documents, so that every device marks the next copy as one. */
export function printCalls({ database, now }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().post('/cases/:case/documents/:key/prints', async (c) => {
    const { case: caseId, key } = c.req.param();
    const member = c.get('member');
    if (!printKeys.includes(key)) throw new Refusal(422, 'validation_failed');
    await ownerOf(database, member, 'case', caseId);
    await database.transaction(async (tx) => {
      const shop = new ShopWriter(tx, member.tenantId, now());
      const counts = readObject((await shop.read(cases, caseId))?.printCounts);
      const printCounts = JSON.stringify({ ...counts, [key]: (Number(counts[key]) || 0) + 1 });
      await shop.update(cases, caseId, { printCounts });
    });
    return c.body(null, 204);
  });
}
