import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { followCustomerMoney, releaseSurplus } from '#features/payments/data/index.ts';
import { previewBill } from './bill/preview-bill.ts';
import { previewReservations } from './reservations/preview-reservations.ts';

// A status that only a later version knows leads nowhere, so it must not pass for another.
const shape = { ...cases.columns, status: string() };

/** A repair as a change finds it, its status as it is stored. */
export type StoredCase = Shaped<typeof shape>;

/**
 * Changes a repair, whose row `work` gets as it is at that moment, and works out what it costs now and which parts wait for
 * it.
 *
 *     await changeCase(tx, caseId, (repair) => tx.update(cases, repair.id, { intakeNotes }));
 */
export async function changeCase<T>(
  tx: SyncTransaction,
  caseId: string,
  work: (repair: StoredCase) => Promise<T>,
): Promise<T> {
  const repair = await tx.first(
    sql`SELECT * FROM ${cases} WHERE id = ${caseId} AND ${liveRowsOf(tx.actor.tenantId)}`,
    shape,
  );
  if (!repair) throw new RowMissing(cases, caseId);
  return followCustomerMoney(tx, repair.customerId, async () => {
    const result = await previewReservations(tx, repair, () => work(repair));
    await previewBill(tx, caseId);
    await releaseSurplus(tx, caseId);
    return result;
  });
}
