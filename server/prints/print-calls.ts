/*
 * Takes a device's report that a document of a repair was printed. The call checks the document
 * key and the case, settles the time of the print, and then in one shop call raises the count on
 * the case and stores the print itself. unchangedSince sets the earliest time from which a print
 * counts, so late reports are stored without raising the count.
 */
import { Hono } from 'hono';
import { readObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { insert } from '#core/db/write.ts';
import { WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';
import { instant } from '#core/sync/wire.ts';
import { documentKinds } from '#documents/document-kinds.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { bookedTimes } from '../exports/bookings.ts';
import { ownerOf } from '../files/file-owners.ts';
import { jsonBody } from '../http/json-body.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop } from '../in-shop.ts';
import { prints } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

const printKeys = Object.values(documentKinds).map(({ printKey }) => printKey);

/** Records what was printed of a repair, so that every device marks further prints as copies. */
export function printCalls(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;
  return new Hono<MemberCall>().post('/cases/:case/documents/:key/prints', async (c) => {
    const { case: caseId, key } = c.req.param();
    const member = c.get('member');
    // The key becomes a property name in printCounts, so only known print keys get through.
    if (!printKeys.includes(key)) throw new Refusal(422, 'validation_failed');
    await ownerOf(database, member, 'case', caseId);
    const { userId, deviceId } = member;
    // Without a time that `instant` can read, the server's present time is used.
    const printedAt = instant(optional(await jsonBody(c), 'printed_at', 'text') ?? '') ?? now();
    await inShop(context, member.tenantId, async (shop) => {
      const repair = await shop.read(cases, caseId);
      const cycle = repair?.currentCycleId && (await shop.read(caseCycles, repair.currentCycleId));
      // A case without a current cycle has no time to compare with, so its print counts.
      if (!cycle || printedAt >= (await unchangedSince(shop, cycle, key))) {
        const counts = readObject(repair?.printCounts);
        // A key without a number starts at 0, so {"receipt":1} becomes {"receipt":1,"invoice":1}
        // after a first invoice.
        const printCounts = JSON.stringify({ ...counts, [key]: (Number(counts[key]) || 0) + 1 });
        await shop.update(cases, caseId, { printCounts });
      }
      await shop.tx.run(
        insert(prints, { id: newId(now()), caseId, userId, deviceId, document: key, printedAt }),
      );
    });
    return c.body(null, 204);
  });
}

/** Prints from before, which a device reports late, are no earlier copies: of the last visit, or a pro forma. */
async function unchangedSince(shop: ShopWriter, cycle: Row<typeof caseCycles>, key: string): Promise<number> {
  // The first visit has none before it, so even a print dated before openedAt counts.
  const openedAt = cycle.number === 1 ? 0 : cycle.openedAt;
  if (key !== documentKinds.invoice.printKey) return openedAt;
  const invoicedAt = (await bookedTimes(shop.tx, cycle.caseId)).get(cycle.number);
  // A clock that is only a little behind is not corrected.
  return invoicedAt === undefined ? openedAt : invoicedAt - WRONG_CLOCK_MS;
}
