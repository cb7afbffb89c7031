/*
 * Works out anew when the unlock codes of one shop must go, and writes that time down where it
 * changed. Codes whose time has come are emptied and marked as deleted in the same update. The
 * query picks only rows that need one of the two, so a code that is up to date costs no write.
 */
import { integer, nullable, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { codeEndsAt } from '#core/files/item-secrets/code-lifetime.ts';
import type { ServerContext } from '../context.ts';
import { inShop } from '../in-shop.ts';

/** Deletes the unlock codes of devices that left the shop some time ago, and notes for the others when they will go. */
export async function forgetUnlockCodes(context: ServerContext, tenantId: string): Promise<void> {
  await inShop(context, tenantId, async (shop) => {
    const changed = await shop.tx.all(
      sql`SELECT s.id, ${codeEndsAt} AS purge_after
          FROM ${itemSecrets} s JOIN ${caseItems} i ON i.id = s.case_item_id JOIN ${cases} c ON c.id = i.case_id
          WHERE ${liveRowsOf(tenantId, 's')} AND (s.purge_after IS NOT ${codeEndsAt} OR ${codeEndsAt} <= ${shop.now})`,
      { id: uuid(), purgeAfter: nullable(integer()) },
    );
    for (const { id, purgeAfter } of changed) {
      // Null means that no end is set. Without the first check, `null <= shop.now` would count
      // null as 0 and delete the code.
      const isOver = purgeAfter !== null && purgeAfter <= shop.now;
      await shop.update(itemSecrets, id, {
        purgeAfter,
        ...(isOver && { ciphertext: '', deletedAt: shop.now }),
      });
    }
  });
}
