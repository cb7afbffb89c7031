import { isGivenUp } from '#core/codes/cases.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';

/** Notes when a device was given up, as the server will. `device` is its row from before the change. */
export async function noteGivenUp(tx: SyncTransaction, device: Row<typeof caseItems>): Promise<void> {
  if (isGivenUp(device.decision)) return;
  await tx.asServerData().update(caseItems, device.id, { decisionAt: tx.now });
}
