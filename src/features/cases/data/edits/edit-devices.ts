import { shownReference } from '#core/codes/case-reference.ts';
import { readTexts } from '#core/data/json.ts';
import { mergeChanges } from '#core/data/merge-changes.ts';
import { isReason } from '#core/data/reason.ts';
import { changedValues } from '#core/db/changed-values.ts';
import { integer } from '#core/db/column.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow, Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase, type StoredCase } from '../change-case.ts';
import { type DeviceInput, deviceColumns } from '../device/device-input.ts';
import { readFunctionalChecks } from '../device/functional-checks.ts';
import { MOST_DEVICES } from '../intake/intake-form-state.ts';
import { awaitsAnswer } from '../workflow/case-transitions.ts';
import { readCurrentDevices } from '../workflow/current-devices.ts';
import { noteGivenUp } from '../workflow/note-given-up.ts';
import { CaseEditRefused } from './case-edit-refused.ts';
import { awaitsVerdict, removalBlock } from './device-blocks.ts';
import { refuseIfOver } from './refuse-if-over.ts';

type Device = Row<typeof caseItems>;

/** Adds a device that came with the others, and returns its id. */
export function addDevice(tx: SyncTransaction, caseId: string, input: DeviceInput): Promise<string> {
  return changeCase(tx, caseId, async (repair) => {
    const devices = await readCurrentDevices(tx, repair);
    if (devices.length >= MOST_DEVICES) throw new CaseEditRefused('max_items');
    if (!awaitsAnswer(repair.status)) throw new CaseEditRefused('items_locked');
    const { currentCycle: cycle, reference } = repair;
    // Numbers of removed devices are not used again: they are still on printed labels.
    const last = await tx.first(
      sql`SELECT coalesce(max(item_index), 0) AS number FROM ${caseItems} WHERE case_id = ${caseId} AND cycle = ${cycle}`,
      { number: integer() },
    );
    const itemIndex = (last?.number ?? 0) + 1;
    return tx.create(caseItems, {
      caseId,
      cycle,
      itemIndex,
      labelCode: `${shownReference(reference, cycle)}-${itemIndex}`,
      caseCycleId: repair.currentCycleId ?? devices[0]?.caseCycleId ?? caseId,
      ...deviceColumns(input),
    });
  });
}

interface DeviceEdit {
  readonly caseId: string;
  readonly itemId: string;
  readonly input: DeviceInput;
  /** The description when the form was opened. Without it, the stored one is compared. */
  readonly before?: DeviceInput;
}

/** Corrects the description of a device. Only fields that somebody changed are written. */
export function editDevice(
  tx: SyncTransaction,
  { caseId, itemId, input, before }: DeviceEdit,
): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    refuseIfOver(repair);
    const device = await requireDevice(tx, repair, itemId);
    const stored = inputOf(device);
    await tx.update(caseItems, itemId, deviceChanges(device, mergeChanges(before ?? stored, input, stored)));
  });
}

/** The columns that differ from the stored device. Its kind and its fault can be replaced but not cleared. */
function deviceChanges(device: Device, input: DeviceInput): PartialRow<typeof caseItems> {
  const { deviceCategoryId, reportedProblem, ...columns } = deviceColumns(input);
  const required = {
    ...(deviceCategoryId && { deviceCategoryId }),
    ...(reportedProblem && { reportedProblem }),
  };
  // Older versions of the app stored some texts in other forms. Bring both to today's form before comparing.
  const stored = { ...device, ...deviceColumns(inputOf(device)) };
  return changedValues<typeof caseItems>(stored, { ...columns, ...required });
}

function inputOf(device: Device): DeviceInput {
  return {
    categoryId: device.deviceCategoryId,
    brand: device.brand ?? '',
    model: device.model ?? '',
    color: device.color ?? '',
    serial: device.serialImei ?? '',
    accessories: readTexts(device.accessories),
    condition: readTexts(device.condition),
    conditionNote: device.conditionNote ?? '',
    problem: device.reportedProblem,
    problemIds: readTexts(device.reportedProblemIds),
    checks: readFunctionalChecks(device.checksIntake) ?? {},
  };
}

/** Removes a device and the parts that were planned for it. Its number is not used again. */
export function removeDevice(
  tx: SyncTransaction,
  { caseId, itemId, reason }: { caseId: string; itemId: string; reason: string },
): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    await requireDevice(tx, repair, itemId);
    const parts = await tx.all(
      sql`SELECT * FROM ${caseParts} WHERE case_item_id = ${itemId} AND deleted_at IS NULL`,
      caseParts,
    );
    const block = removalBlock({
      status: repair.status,
      deviceCount: (await readCurrentDevices(tx, repair)).length,
      hasUsedParts: parts.some(({ state }) => state === 'used' || state === 'returned'),
    });
    if (block) throw new CaseEditRefused(block);
    // If a colleague has built a part in meanwhile, the server refuses to delete it.
    for (const { id, state } of parts) await tx.delete(caseParts, id, { seen: { state } });
    await tx.delete(caseItems, itemId, reason ? { reason } : {});
  });
}

interface Verdict {
  readonly caseId: string;
  readonly itemId: string;
  /**
   * Why the device cannot be mended. Undefined takes that back: the device waits for a diagnosis and a price again.
   */
  readonly reason: string | undefined;
}

/** Marks a device as not repairable, or takes that back. */
export function markNotRepairable(tx: SyncTransaction, { caseId, itemId, reason }: Verdict): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    const device = await requireDevice(tx, repair, itemId);
    if (!awaitsVerdict(repair, device)) throw new CaseEditRefused('item_decision_locked');
    // On another device of the shop, the customer's yes to its price may have been noted meanwhile.
    const seen = { decision: device.decision };
    if (reason === undefined) {
      await tx.update(caseItems, itemId, { decision: 'pending', notRepairableReason: null }, { seen });
      return;
    }
    const notRepairableReason = reason.trim();
    if (!isReason(notRepairableReason)) throw new RangeError('reason');
    await tx.update(caseItems, itemId, { decision: 'not_repairable', notRepairableReason }, { seen });
    await noteGivenUp(tx, device);
  });
}

/** Reads a device of the current cycle. Those of earlier cycles can no longer be changed. */
async function requireDevice(tx: SyncTransaction, repair: StoredCase, itemId: string): Promise<Device> {
  const device = await tx.first(
    sql`SELECT * FROM ${caseItems} WHERE id = ${itemId} AND case_id = ${repair.id} AND deleted_at IS NULL`,
    caseItems,
  );
  if (!device) throw new RowMissing(caseItems, itemId);
  if (device.cycle !== repair.currentCycle) throw new CaseEditRefused('items_locked');
  return device;
}
