import { changedValues } from '#core/db/changed-values.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { readBilledCase } from './case-content.ts';
import { caseFigures } from './case-figures.ts';

/**
 * Works out a repair's amounts as the server will, so that a device without a connection asks for the right money. The
 * server's figures replace these once it has received the change.
 */
export async function previewBill(tx: SyncTransaction, caseId: string): Promise<void> {
  const billed = await readBilledCase(tx, tx.actor, caseId);
  if (!billed) return;
  const { repair } = billed.content;
  const { devices, total } = caseFigures(billed.content, billed.terms);
  const preview = tx.asServerData();
  // Costs are left to the server: not every member may see what the parts cost the shop.
  for (const { device, figures } of devices) {
    const { partsCost: _, costTotal: __, ...amounts } = figures;
    await preview.update(caseItems, device.id, changedValues<typeof caseItems>(device, amounts));
  }
  const { costTotal: _, ...amounts } = total;
  const balance = total.billedTotal - repair.paidTotal;
  await preview.update(cases, caseId, changedValues<typeof cases>(repair, { ...amounts, balance }));
}
