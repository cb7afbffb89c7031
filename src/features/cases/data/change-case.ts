import { isClosedStatus } from '#core/codes/cases.ts';
import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { readRow } from '#core/db/read-rows.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { previewLastContact } from '#features/messages/data/index.ts';
import { followCustomerMoney, releaseSurplus } from '#features/payments/data/index.ts';
import { previewBill } from './bill/preview-bill.ts';
import { previewReservations } from './reservations/preview-reservations.ts';

// The status is read as it is stored. A code that only a later version of the app knows would otherwise read as
// another status, and allow the moves of that one.
const shape = { ...cases.columns, status: string() };

/** The row of a repair that is about to be changed, with its status as it is stored. */
export type StoredCase = Shaped<typeof shape>;

/** Tells the server on which visit a change is made: the repair may have come back by the time that it hears of that. */
export function ofVisit({ currentCycleId }: Pick<StoredCase, 'currentCycleId'>): WireRow {
  return currentCycleId === null ? {} : { cycle_id: currentCycleId };
}

/**
 * Changes a repair: `work` gets its current row. Afterwards its bill, the stock that is reserved for it, how many repairs its
 * customer has, and whether they are to be called are brought up to date.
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
    await countRepairs(tx, repair);
    await previewLastContact(tx, caseId);
    return result;
  });
}

/** Counts the customer's repairs as the server will, if this one was closed, reopened or deleted. */
async function countRepairs(tx: SyncTransaction, { id, customerId, status }: StoredCase): Promise<void> {
  const { tenantId } = tx.actor;
  const now = await readRow(tx, cases, tenantId, id);
  const wasOpen = !isClosedStatus(status);
  const isOpen = now !== undefined && !isClosedStatus(now.status);
  if (now && isOpen === wasOpen) return;
  const customer = await readRow(tx, customers, tenantId, customerId);
  if (!customer) return;
  // The sample's repair was never counted.
  const openCasesCount = Math.max(0, customer.openCasesCount + Number(isOpen) - Number(wasOpen));
  const casesCount = Math.max(openCasesCount, customer.casesCount - (now ? 0 : 1));
  await tx.update(customers, customerId, {
    casesCount,
    openCasesCount,
    closedCasesCount: casesCount - openCasesCount,
  });
}
