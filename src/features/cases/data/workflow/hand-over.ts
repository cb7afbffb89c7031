import type { CaseStatus, IdCheckType } from '#core/codes/cases.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';
import type { SealedFile } from '#core/files/attachment-store.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import type { Day } from '#core/time/day.ts';
import { changeCase } from '../change-case.ts';
import { type FunctionalChecks, functionalChecksJson } from '../device/functional-checks.ts';
import { readCurrentDevices } from './current-devices.ts';
import { refuseImpossible, writeStatus } from './move-case-status.ts';
import { warrantyGiven } from './warranty.ts';

/** The document that the customer showed. */
interface IdCheck {
  readonly type: IdCheckType;
  /** The last four characters of the document's number. */
  readonly lastFour: string;
}

interface HandOver {
  readonly caseId: string;
  /** The customer takes the devices and pays the rest later. */
  readonly leavesDebt: boolean;
  readonly idCheck?: IdCheck | undefined;
  readonly signature?: { readonly id: string; readonly file: SealedFile } | undefined;
  /** The diagnosis fees of devices that go back unrepaired, by the device's id. */
  readonly diagnosisFees?: ReadonlyMap<string, number>;
  /** Functional checks that were made in front of the customer, by the device's id. */
  readonly checks?: ReadonlyMap<string, FunctionalChecks>;
  readonly today: Day;
  /** What the member was told is still to be paid. If a colleague has changed that, the customer must hear it before they leave. */
  readonly seen?: Pick<Row<typeof cases>, 'balance'> | undefined;
}

/** Hands all devices back to their customer. Returns how the repair ended: `delivered`, or `returned_unrepaired`. */
export function handOverCase(tx: SyncTransaction, handOver: HandOver): Promise<CaseStatus> {
  const { caseId, leavesDebt, idCheck, signature, diagnosisFees, checks, today, seen } = handOver;
  return changeCase(tx, caseId, async (repair) => {
    const isUnrepaired = repair.status === 'quote_refused';
    const to = isUnrepaired ? 'returned_unrepaired' : 'delivered';
    refuseImpossible(repair.status, to);
    const devices = await readCurrentDevices(tx, repair);
    // The devices of a visit can reach this one later than the visit itself. Nobody has ticked them yet.
    if (devices.length === 0) throw new RowMissing(caseItems, caseId);
    for (const device of devices) {
      const { id } = device;
      const made = isUnrepaired ? null : functionalChecksJson(checks?.get(id));
      await tx.update(caseItems, id, {
        returnedAt: tx.now,
        returnedBy: tx.actor.userId,
        ...(made !== null && { checksHandover: made }),
      });
      // The server works these out by itself from the hand-over. Until its answer, this device shows its own.
      await tx.asServerData().update(caseItems, id, {
        diagnosisFee: isUnrepaired ? diagnosisFees?.get(id) : undefined,
        ...(await warrantyGiven(tx, device, today)),
      });
    }
    await signature?.file.attach(tx, {
      attachableType: 'case',
      attachableId: caseId,
      caseId,
      kind: 'signature_pickup',
    });
    const told: WireRow = {
      leave_debt: leavesDebt,
      ...(idCheck && { id_check: { type: idCheck.type, last4: idCheck.lastFour.trim().toUpperCase() } }),
      ...(signature && { pickup_signature_id: signature.id }),
      ...(isUnrepaired && {
        diagnosis_fees: [...(diagnosisFees ?? [])].map(([item_id, amount]) => ({ item_id, amount })),
      }),
    };
    await writeStatus(tx, repair, to, { handover: told }, seen);
    return to;
  });
}
