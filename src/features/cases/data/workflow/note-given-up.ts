import { isGivenUp } from '#core/codes/cases.ts';
import { changedValues } from '#core/db/changed-values.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { diagnosisFeeOf } from '../bill/diagnosis-fee.ts';

/** Notes when a device was given up, and the fee that falls due with that, as the server will. `device` is the row from before. */
export async function noteGivenUp(tx: SyncTransaction, device: Row<typeof caseItems>): Promise<void> {
  if (isGivenUp(device.decision)) return;
  const given = { decisionAt: tx.now, diagnosisFee: await diagnosisFeeOf(tx, device) };
  await tx.asServerData().update(caseItems, device.id, changedValues<typeof caseItems>(device, given));
}
