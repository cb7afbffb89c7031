import type { CaseStatus } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { SyncTransaction, SyncWriter } from '#core/sync/sync-writer.ts';
import { type StoredCase, writeCase } from '../write-case.ts';
import { awaitsAnswer } from './case-transitions.ts';
import { chargeDiagnosis } from './charge-diagnosis.ts';
import { addPriceVersion, readPricedDevice } from './device-prices.ts';
import { InvalidTransition, writeStatus } from './move-case-status.ts';

/** What was found on one device. Texts are as they were typed, amounts in centimes. */
export interface DiagnosisEntry {
  readonly itemId: string;
  readonly diagnosis: string;
  readonly proposedRepair: string;
  readonly laborPrice: number | null;
  readonly proposedPrice: number | null;
  readonly notRepairable: boolean;
  readonly notRepairableReason: string;
}

export const SHORTEST_REASON = 3;

interface Diagnosis {
  readonly caseId: string;
  readonly entries: readonly DiagnosisEntry[];
  /** Without it prices stay as they are. */
  readonly canSetPrice: boolean;
  readonly now: number;
}

/** Returns the status that the repair reached: it is inspected once all its devices are. Nothing where it stays. */
export function saveDiagnosis(
  writer: SyncWriter,
  { caseId, entries, canSetPrice, now }: Diagnosis,
): Promise<CaseStatus | undefined> {
  return writeCase(writer, caseId, async (tx, repair) => {
    // What was found would be lost where the customer has answered meanwhile, or has their device back.
    if (!awaitsAnswer(repair.status)) throw new InvalidTransition(repair.status, 'inspected');
    for (const entry of entries) await saveEntry(tx, repair, entry, canSetPrice);
    const devices = await countRows(
      tx,
      sql`${caseItems} WHERE case_id = ${caseId} AND cycle = ${repair.currentCycle} AND ${notDeleted()}`,
    );
    const isComplete = entries.length === devices && entries.every(isWhole);
    if (repair.status !== 'pending' || !isComplete) return undefined;
    await writeStatus(tx, caseId, 'inspected', now, { action: 'diagnosis' });
    return 'inspected';
  });
}

/** The customer's answer stands: a device that has one is left as it is. */
async function saveEntry(
  tx: SyncTransaction,
  repair: StoredCase,
  entry: DiagnosisEntry,
  canSetPrice: boolean,
): Promise<void> {
  const priced = await readPricedDevice(tx, repair, entry.itemId);
  const { device, versions } = priced;
  if (device.decision === 'accepted' || device.decision === 'refused') return;
  const { notRepairable, laborPrice } = entry;
  const proposedPrice = notRepairable ? null : entry.proposedPrice;
  const decision = notRepairable ? 'not_repairable' : 'pending';
  await tx.update(caseItems, device.id, {
    diagnosis: entry.diagnosis.trim(),
    proposedRepair: trimToNull(entry.proposedRepair),
    ...(decision !== device.decision && { decision }),
    notRepairableReason: notRepairable ? entry.notRepairableReason.trim() : null,
    ...(canSetPrice && { laborPrice: laborPrice ?? 0, proposedPrice }),
  });
  if (notRepairable) await chargeDiagnosis(tx, device);

  const offered = versions.find(({ status }) => status === 'proposed')?.amount;
  if (!canSetPrice || proposedPrice === null || proposedPrice === offered) return;
  await addPriceVersion(tx, priced, {
    amount: proposedPrice,
    previousAmount: versions[0]?.amount ?? null,
    laborPrice,
    reason: versions.length === 0 ? 'initial' : 'other',
    status: 'proposed',
  });
}

function isWhole({ diagnosis, notRepairable, notRepairableReason, proposedPrice }: DiagnosisEntry): boolean {
  if (!diagnosis.trim()) return false;
  return notRepairable ? notRepairableReason.trim().length >= SHORTEST_REASON : proposedPrice !== null;
}
