import type { CaseStatus } from '#core/codes/cases.ts';
import { mergeChanges } from '#core/data/merge-changes.ts';
import { isReason } from '#core/data/reason.ts';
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
import { addPriceVersion, openOffer, readPricedDevice } from './device-prices.ts';
import { InvalidTransition, writeStatus } from './move-case-status.ts';
import { noteGivenUp } from './note-given-up.ts';

/** The diagnosis of one device, with texts as they were typed and amounts in centimes. */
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

/** The diagnosis that a device has already. */
export function storedDiagnosis(device: Diagnosed): DiagnosisEntry {
  return {
    itemId: device.id,
    diagnosis: device.diagnosis ?? '',
    proposedRepair: device.proposedRepair ?? '',
    // A new device has a labour price of 0, which means that nobody has set one.
    laborPrice: device.laborPrice || null,
    proposedPrice: device.proposedPrice,
    notRepairable: device.decision === 'not_repairable',
    notRepairableReason: device.notRepairableReason ?? '',
  };
}

interface Diagnosis {
  readonly caseId: string;
  readonly entries: readonly DiagnosisEntry[];
  /** The diagnoses when the form was opened. Fields that a colleague has filled in since are kept. */
  readonly before?: readonly DiagnosisEntry[];
  /** If false, prices stay as they are. */
  readonly canSetPrice: boolean;
}

/** Saves diagnoses. Returns `inspected` once every device of the repair has one; undefined if the status stays. */
export function saveDiagnosis(
  tx: SyncTransaction,
  { caseId, entries, before = [], canSetPrice }: Diagnosis,
): Promise<CaseStatus | undefined> {
  return changeCase(tx, caseId, async (repair) => {
    // The customer has answered or collected the device meanwhile. Tell the technician instead of losing what they
    // wrote.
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
    // Devices can reach this one later than their repair: there is nothing to inspect until then.
    const isComplete = devices > 0 && saved.length === devices && saved.every(isWhole);
    if (repair.status !== 'pending' || !isComplete) return undefined;
    await writeStatus(tx, repair, 'inspected', { action: 'diagnosis' });
    return 'inspected';
  });
}

/** Returns the diagnosis as it is after saving. A device whose price the customer has answered is not changed. */
async function saveEntry(
  tx: SyncTransaction,
  repair: StoredCase,
  { entry: typed, known }: { entry: DiagnosisEntry; known: DiagnosisEntry | undefined },
  canSetPrice: boolean,
): Promise<DiagnosisEntry> {
  const priced = await readPricedDevice(tx, repair, typed.itemId);
  const { device, versions } = priced;
  const stored = storedDiagnosis(device);
  const merged = known ? mergeChanges(known, typed, stored) : typed;
  const entry = canSetPrice ? merged : { ...merged, proposedPrice: stored.proposedPrice };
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
  // On another device of the shop, the customer's answer may have been noted meanwhile. It must not be overwritten.
  const seen = { decision: device.decision };
  await tx.update(caseItems, device.id, changedValues<typeof caseItems>(device, found), { seen });
  if (notRepairable) await noteGivenUp(tx, device);

  const offered = openOffer(priced)?.amount;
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
  return diagnosis.trim() !== '' && (!notRepairable || isReason(notRepairableReason));
}

type Diagnoses = Pick<CaseDetail, 'summary' | 'devices'>;

/** Whether all devices are diagnosed and only a price is missing, as some technicians may not set one. */
export function lacksOnlyPrice(detail: Diagnoses): boolean {
  const unfinished = unfinishedDiagnoses(detail);
  return unfinished.length > 0 && unfinished.every(isFound);
}

/** Whether a device was added to an inspected repair, and nobody has looked at it. */
export function lacksLateDiagnosis(detail: Diagnoses): boolean {
  return detail.summary.status === 'inspected' && !unfinishedDiagnoses(detail).every(isFound);
}

/** The diagnoses that are missing before the customer can be asked. */
function unfinishedDiagnoses(detail: Diagnoses): DiagnosisEntry[] {
  const { status } = detail.summary;
  const found = devicesOfCurrentCycle(detail)
    .filter(({ decision }) => decision === 'pending' || decision === 'not_repairable')
    .map(storedDiagnosis);
  if (status === 'pending') return found.filter((entry) => !isWhole(entry));
  // A price is enough once the repair is inspected: some came from elsewhere, with no diagnosis.
  const isUnpriced = (entry: DiagnosisEntry) => !entry.notRepairable && entry.proposedPrice === null;
  return status === 'inspected' ? found.filter(isUnpriced) : [];
}
