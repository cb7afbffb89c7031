import type { ReopenReason } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { boolean } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { Day } from '#core/time/day.ts';
import { printCountsAfterReopening } from '#documents/cases/second-copies.ts';
import { customerToServe } from '#features/customers/data/index.ts';
import { previewBill } from '../bill/preview-bill.ts';
import { billByTodaysTerms } from '../bill/terms-of-today.ts';
import { changeCase } from '../change-case.ts';
import { canComeBack } from './case-transitions.ts';
import { InvalidTransition, writeStatus } from './move-case-status.ts';
import { returnableDevices, wasCancelled, withOwnNumbers } from './returnable-devices.ts';
import { isUnderWarranty } from './warranty.ts';

interface Reopening {
  readonly caseId: string;
  /** The devices that came back, by their ids in their last cycle. */
  readonly itemIds: readonly string[];
  readonly reason: ReopenReason;
  /** What is wrong with them this time. */
  readonly note?: string;
  /** The labour on devices under warranty is free. */
  readonly laborFree: boolean;
  /** A member has confirmed that they take the devices in although the warranty is over. */
  readonly isOutOfWarrantyConfirmed: boolean;
  readonly today: Day;
  /** Writes the remark of the last visit as a note for the staff: the new visit begins without one. */
  readonly noteOf?: (remark: string) => string;
}

/** Begins a new cycle of a closed repair. Returns the cycle's number. */
export function reopenCase(
  tx: SyncTransaction,
  { caseId, itemIds, reason, laborFree, today, noteOf = String, ...reopening }: Reopening,
): Promise<number> {
  return changeCase(tx, caseId, async (repair) => {
    if (itemIds.length === 0) throw new RangeError('no item to reopen');
    if (!canComeBack(repair)) throw new InvalidTransition(repair.status, 'pending');
    await customerToServe(tx, tx.actor.tenantId, repair.customerId);
    const known = await tx.all(
      sql`SELECT i.*, ${wasCancelled} AS was_cancelled FROM ${caseItems} i WHERE case_id = ${caseId} AND ${notDeleted()}`,
      { ...caseItems.columns, wasCancelled: boolean() },
    );
    const returnable = new Map(returnableDevices(known).map((device) => [device.id, device]));
    const devices = withOwnNumbers(
      itemIds.map((id) => {
        const device = returnable.get(id);
        if (!device) throw new RowMissing(caseItems, id);
        return { ...device, isCovered: isUnderWarranty(device.warrantyUntil, today) };
      }),
    );
    const isWarranty = devices.some(({ isCovered }) => isCovered);
    const note = trimToNull(reopening.note);
    const number = repair.currentCycle + 1;
    const labelSuffix = `R${repair.currentCycle}`;

    // From here on the last visit keeps its bill by itself, as the row of the repair tells of the new one.
    await previewBill(tx, caseId);
    const caseCycleId = await tx.create(caseCycles, {
      caseId,
      number,
      labelSuffix,
      reason,
      reasonNote: note,
      isWarranty,
      laborFree: isWarranty && laborFree,
      technicianId: repair.technicianId,
      openedBy: tx.actor.userId,
      openedAt: tx.now,
      bill: await billByTodaysTerms(tx, tx.actor.tenantId, repair),
    });
    for (const { isCovered, ...device } of devices) {
      await tx.create(caseItems, {
        ...sameDevice(device),
        caseId,
        caseCycleId,
        cycle: number,
        reopenedFromItemId: device.id,
        labelCode: `${repair.reference}-${labelSuffix}-${device.itemIndex}`,
        reportedProblem: note ?? device.reportedProblem,
        ...(note === null && { reportedProblemIds: device.reportedProblemIds }),
        isWarrantyReturn: isCovered,
        laborFree: isCovered && laborFree,
      });
    }
    const told = {
      reason,
      ...(note !== null && { reason_note: note }),
      labor_free: laborFree,
      keep_technician: true,
      cycle_id: caseCycleId,
      confirm_out_of_warranty: isWarranty || reopening.isOutOfWarrantyConfirmed,
    };
    const { customerId, intakeNotes } = repair;
    if (intakeNotes) await tx.create(caseNotes, { caseId, customerId, body: noteOf(intakeNotes) });
    await tx.update(cases, caseId, {
      currentCycle: number,
      currentCycleId: caseCycleId,
      reopenCount: repair.reopenCount + 1,
      printCounts: printCountsAfterReopening(repair.printCounts),
    });
    await writeStatus(tx, { id: caseId, currentCycleId: caseCycleId }, 'pending', { reopen: told });
    return number;
  });
}

/** The columns that describe the device itself. They are copied into the new cycle. */
function sameDevice(device: Row<typeof caseItems>) {
  const { itemIndex, deviceCategoryId, brand, model, color, serialImei } = device;
  const { accessories, condition, conditionNote } = device;
  return {
    itemIndex,
    deviceCategoryId,
    brand,
    model,
    color,
    serialImei,
    accessories,
    condition,
    conditionNote,
  };
}
