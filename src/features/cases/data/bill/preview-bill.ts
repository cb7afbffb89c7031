import { isClosedStatus } from '#core/codes/cases.ts';
import { changedValues } from '#core/db/changed-values.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { update } from '#core/db/write.ts';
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
  const { devices, visits, total } = caseFigures(billed.content, billed.terms);
  const preview = tx.asServerData();
  // Costs are left to the server, as not every member may see them, and so is what the report on margins compares them with: the
  // price of the parts.
  for (const { device, figures } of devices) {
    const { partsTotal: _, partsCost: __, costTotal: ___, ...amounts } = figures;
    await preview.update(caseItems, device.id, changedValues<typeof caseItems>(device, amounts));
  }
  const { cycle, values } = visits.at(-1)!;
  if (cycle && isClosedStatus(repair.status)) await tx.run(update(caseCycles, values, sql`id = ${cycle.id}`));
  const { costTotal: _, ...amounts } = total;
  const balance = total.billedTotal - repair.paidTotal;
  await preview.update(cases, caseId, changedValues<typeof cases>(repair, { ...amounts, balance }));
}
