import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { SyncTransaction, SyncWriter } from '#core/sync/sync-writer.ts';
import { followCustomerMoney, releaseSurplus } from '#features/payments/index.ts';
import { previewBill } from './bill/preview-bill.ts';
import { previewReservations } from './reservations/preview-reservations.ts';

// A status that only a later version knows leads nowhere, so it must not pass for another.
const shape = { ...cases.columns, status: string() };

/** A repair as a change finds it, its status as it is stored. */
export type StoredCase = Shaped<typeof shape>;

/** The repair, or a device of it, is gone. */
export class CaseMissing extends ExplainedError {
  override name = 'CaseMissing';

  constructor(id: string) {
    super(`CaseMissing(${id})`, 'errors.not_found');
  }
}

/**
 * Changes a repair in one transaction, which gets its row as it is at that moment, and works out what it costs now and
 * which parts wait for it. A sample repair changes on this device only.
 *
 *     await writeCase(writer, caseId, async (tx, repair) => {
 *       await tx.update(cases, repair.id, { intakeNotes });
 *     });
 */
export function writeCase<T>(writer: SyncWriter, caseId: string, work: CaseWork<T>): Promise<T> {
  return writer.transaction((tx) => changeCase(tx, caseId, work));
}

type CaseWork<T> = (tx: SyncTransaction, repair: StoredCase) => Promise<T>;

/** The same as a part of something larger, such as a payment. */
export async function changeCase<T>(tx: SyncTransaction, caseId: string, work: CaseWork<T>): Promise<T> {
  const repair = await tx.first(
    sql`SELECT * FROM ${cases} WHERE id = ${caseId} AND ${liveRowsOf(tx.actor.tenantId)}`,
    shape,
  );
  if (!repair) throw new CaseMissing(caseId);
  return followCustomerMoney(tx, repair.customerId, async () => {
    const result = await previewReservations(tx, repair, () =>
      work(repair.isDemo ? tx.asServerData() : tx, repair),
    );
    await previewBill(tx, caseId);
    await releaseSurplus(tx, caseId);
    return result;
  });
}
