import type { PaymentMethod } from '#core/codes/payments.ts';
import type { UsedDeviceStatus } from '#core/codes/used-devices.ts';
import { isReason } from '#core/data/reason.ts';
import { requireRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { placeOf, whereBooked } from '#features/cash-register/data/index.ts';
import { isMoveOffered, type StatusMoveName, statusMoves } from './status-moves.ts';

const openBeforeRefund = text(
  "Ouvrez la caisse avant d'encaisser le remboursement en espèces.",
  'Open the cash register before taking the cash refund.',
  'افتح الصندوق قبل استلام المبلغ المردود نقدًا.',
);
const cannotMove = text(
  "Cet appareil n'est plus au même stade : il a été modifié sur un autre appareil.",
  'This device is no longer at the same stage: it was changed on another device.',
  'لم يعد هذا الجهاز في نفس المرحلة: تم تغييره من جهاز آخر.',
);

/** A colleague has sold or returned the device meanwhile. */
class UsedDeviceMoved extends ExplainedError {
  override name = 'UsedDeviceMoved';

  constructor(status: UsedDeviceStatus) {
    super(`UsedDeviceMoved: ${status}`, cannotMove);
  }
}

interface SellerRefund {
  /** In centimes. 0 if the seller gives no money back. */
  readonly amount: number;
  readonly method: PaymentMethod;
}

interface DeviceMove {
  readonly id: string;
  readonly move: StatusMoveName;
  readonly reason: string;
  /** The money that the seller gives back. Absent if the device was free, and for all other moves. */
  readonly refund?: SellerRefund | undefined;
  /** The status that the member saw. The police may have seized the device since. */
  readonly seen?: Pick<Row<typeof usedDevices>, 'status'> | undefined;
}

/**
 * Changes the status of a used device: returned to its seller, written off, seized by the authorities or released by
 * them. If that is not possible, it throws `UsedDeviceMoved` or `CashRegisterClosed`, and writes nothing.
 *
 *     await writer.transaction(moveDevice, { id, move: 'writeOff', reason });
 */
export async function moveDevice(
  tx: SyncTransaction,
  { id, move, reason, refund, seen }: DeviceMove,
): Promise<void> {
  const { to, needsReason } = statusMoves[move];
  const device = await requireRow(tx, usedDevices, tx.actor.tenantId, id);
  const given = reason.trim();
  if (needsReason && !isReason(given)) throw new RangeError('reason: required');
  if (!isMoveOffered(device.status, to)) throw new UsedDeviceMoved(device.status);
  const returned = move === 'returnToSeller' ? await takeRefund(tx, device, refund) : {};
  await tx.transition(usedDevices, id, to, { meta: { ...(given && { reason: given }), ...returned }, seen });
}

/** Records the refund as a negative expense. Returns what the server has to know about it. */
async function takeRefund(
  tx: SyncTransaction,
  device: Row<typeof usedDevices>,
  refund: SellerRefund | undefined,
): Promise<WireRow> {
  const { amount, method } = refund ?? { amount: 0, method: 'cash' };
  // If this device does not know the price, the server compares the two.
  const most = device.purchasePrice ?? Number.POSITIVE_INFINITY;
  if (amount < 0 || amount > most) throw new RangeError(`refund: ${amount}`);
  const told = { ...(refund && { refund_amount: amount }), refund_method: method };
  if (amount === 0) return told;
  const { currency, reference } = device;
  const booked = await whereBooked(tx, placeOf(tx), { method, refusal: openBeforeRefund });
  // The server creates the same expense, with this id, when the return arrives.
  const refund_expense_id = await tx.asServerData().create(expenses, {
    category: 'used_device_purchase',
    amount: -amount,
    currency,
    method,
    spentAt: tx.now,
    userId: tx.actor.userId,
    reference,
    ...booked,
  });
  const { branchId: branch_id, cashSessionId: cash_session_id } = booked;
  return { ...told, refund_expense_id, branch_id, cash_session_id };
}
