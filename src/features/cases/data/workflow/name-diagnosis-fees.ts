/*
 * Writes fees to the current devices of one repair, within a single `changeCase`. The loop follows
 * the devices, not the map, so a fee for any other id is ignored without an error.
 */
import { changedValues } from '#core/db/changed-values.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '../change-case.ts';
import { readCurrentDevices } from './current-devices.ts';

/** Sets the diagnosis fees of devices that go back unrepaired. */
export function nameDiagnosisFees(
  tx: SyncTransaction,
  caseId: string,
  fees: ReadonlyMap<string, number>,
): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    for (const device of await readCurrentDevices(tx, repair)) {
      // A device without an entry keeps its fee; an entry of 0 still replaces it.
      const diagnosisFee = fees.get(device.id) ?? device.diagnosisFee;
      await tx.update(caseItems, device.id, changedValues<typeof caseItems>(device, { diagnosisFee }));
    }
  });
}
