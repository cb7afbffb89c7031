import type { CaseStatus } from '#core/codes/cases.ts';
import { mergeChanges } from '#core/data/merge-changes.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { changedValues } from '#core/db/changed-values.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase, type StoredCase } from '../change-case.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../detail/case-detail.ts';
import { awaitsAnswer } from './case-transitions.ts';
import { addPriceVersion, readPricedDevice } from './device-prices.ts';
import { InvalidTransition, writeStatus } from './move-case-status.ts';
import { noteGivenUp } from './note-given-up.ts';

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

type Diagnosed = Pick<
  Row<typeof caseItems>,
  'id' | 'decision' | 'diagnosis' | 'proposedRepair' | 'notRepairableReason' | 'laborPrice' | 'proposedPrice'
>;

/** What is known of a device already. */
export function storedDiagnosis(device: Diagnosed): DiagnosisEntry {
  return {
    itemId: device.id,
    diagnosis: device.diagnosis ?? '',
    proposedRepair: device.proposedRepair ?? '',
    // A device comes in with a labour price of 0: nobody has named one.
    laborPrice: device.laborPrice || null,
    proposedPrice: device.proposedPrice,
    notRepairable: device.decision === 'not_repairable',
    notRepairableReason: device.notRepairableReason ?? '',
  };
}

export const SHORTEST_REASON = 3;

interface Diagnosis {
  readonly caseId: string;
  readonly entries: readonly DiagnosisEntry[];
  /** What was known when somebody began to write them: what others have found since stays. */
  readonly before?: readonly DiagnosisEntry[];
  /** Without it prices stay as they are. */
  readonly canSetPrice: boolean;
}

/** Returns the status that the repair reached: it is inspected once all its devices are. Nothing where it stays. */
export function saveDiagnosis(
  tx: SyncTransaction,
  { caseId, entries, before = [], canSetPrice }: Diagnosis,
): Promise<CaseStatus | undefined> {
  return changeCase(tx, caseId, async (repair) => {
    // What was found would be lost where the customer has answered meanwhile, or has their device back.
    if (!awaitsAnswer(repair.status)) throw new InvalidTransition(repair.status, 'inspected');
    const saved: DiagnosisEntry[] = [];
    for (const entry of entries) {
      const known = before.find(({ itemId }) => itemId === entry.itemId);
      saved.push(await saveEntry(tx, repair, { entry, known }, canSetPrice));
    }
    const devices = await countRows(
      tx,
      sql`${caseItems} WHERE case_id = ${caseId} AND cycle = ${repair.currentCycle} AND ${notDeleted()}`,
    );
    const isComplete = saved.length === devices && saved.every(isWhole);
    if (repair.status !== 'pending' || !isComplete) return undefined;
    await writeStatus(tx, caseId, 'inspected', { action: 'diagnosis' });
    return 'inspected';
  });
}

/** Gives what stands now. The customer's answer does too: a device that has one is left as it is. */
async function saveEntry(
  tx: SyncTransaction,
  repair: StoredCase,
  { entry: typed, known }: { entry: DiagnosisEntry; known: DiagnosisEntry | undefined },
  canSetPrice: boolean,
): Promise<DiagnosisEntry> {
  const priced = await readPricedDevice(tx, repair, typed.itemId);
  const { device, versions } = priced;
  const entry = known ? mergeChanges(known, typed, storedDiagnosis(device)) : typed;
  if (device.decision === 'accepted' || device.decision === 'refused') return entry;
  const { notRepairable, laborPrice } = entry;
  const proposedPrice = notRepairable ? null : entry.proposedPrice;
  const found = {
    diagnosis: entry.diagnosis.trim(),
    proposedRepair: trimToNull(entry.proposedRepair),
    decision: notRepairable ? 'not_repairable' : 'pending',
    notRepairableReason: notRepairable ? entry.notRepairableReason.trim() : null,
    ...(canSetPrice && { laborPrice: laborPrice ?? 0, proposedPrice }),
  } as const;
  // Elsewhere the customer may have answered meanwhile, to a price that this would take back.
  const seen = { decision: device.decision };
  await tx.update(caseItems, device.id, changedValues<typeof caseItems>(device, found), { seen });
  if (notRepairable) await noteGivenUp(tx, device);

  const offered = versions.find(({ status }) => status === 'proposed')?.amount;
  if (!canSetPrice || proposedPrice === null || proposedPrice === offered) return entry;
  await addPriceVersion(tx, priced, {
    amount: proposedPrice,
    previousAmount: versions[0]?.amount ?? null,
    laborPrice,
    reason: versions.length === 0 ? 'initial' : 'other',
    status: 'proposed',
  });
  return entry;
}

function isWhole(entry: DiagnosisEntry): boolean {
  return isFound(entry) && (entry.notRepairable || entry.proposedPrice !== null);
}

function isFound({ diagnosis, notRepairable, notRepairableReason }: DiagnosisEntry): boolean {
  return diagnosis.trim() !== '' && (!notRepairable || notRepairableReason.trim().length >= SHORTEST_REASON);
}

/** Whether a repair waits for its price alone: whoever looked at its devices may not set one. */
export function lacksOnlyPrice(detail: Pick<CaseDetail, 'summary' | 'devices'>): boolean {
  const found = devicesOfCurrentCycle(detail).map(storedDiagnosis);
  return detail.summary.status === 'pending' && found.every(isFound) && !found.every(isWhole);
}
