import type { PaymentMethod } from '#core/codes/payments.ts';
import type { UsedDeviceStatus } from '#core/codes/used-devices.ts';
import { requireRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { cashSessionForNow, placeOf } from '#features/cash-register/data/index.ts';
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

export const SHORTEST_REASON = 3;

/** Somebody else has sold or returned it meanwhile. */
class UsedDeviceMoved extends ExplainedError {
  override name = 'UsedDeviceMoved';

  constructor(status: UsedDeviceStatus) {
    super(`UsedDeviceMoved: ${status}`, cannotMove);
  }
}

interface SellerRefund {
  /** In centimes; 0 where the seller gives nothing back. */
  readonly amount: number;
  readonly method: PaymentMethod;
}

interface DeviceMove {
  readonly id: string;
  readonly move: StatusMoveName;
  readonly reason: string;
  /** With a device that goes back to its seller, unless it cost nothing. */
  readonly refund?: SellerRefund | undefined;
}

/**
 * Moves a used device on: back to its seller, who may give the money back, out of the stock, to the authorities, or back
 * from them. Throws `UsedDeviceMoved`, or `CashRegisterClosed`, and writes nothing, where that cannot be.
 *
 *     await writer.transaction(moveDevice, { id, move: 'writeOff', reason });
 */
export async function moveDevice(
  tx: SyncTransaction,
  { id, move, reason, refund }: DeviceMove,
): Promise<void> {
  const { to, needsReason } = statusMoves[move];
  const device = await requireRow(tx, usedDevices, tx.actor.tenantId, id);
  const given = reason.trim();
  if (needsReason && given.length < SHORTEST_REASON) throw new RangeError('reason: required');
  if (!isMoveOffered(device.status, to)) throw new UsedDeviceMoved(device.status);
  const returned = move === 'returnToSeller' ? await takeRefund(tx, device, refund) : {};
  await tx.transition(usedDevices, id, to, { meta: { ...(given && { reason: given }), ...returned } });
}

/** Puts the money back into the till, as an expense below zero, and gives what the server is told of it. */
async function takeRefund(
  tx: SyncTransaction,
  device: Row<typeof usedDevices>,
  refund: SellerRefund | undefined,
): Promise<WireRow> {
  const { amount, method } = refund ?? { amount: 0, method: 'cash' };
  if (amount < 0 || amount > device.purchasePrice) throw new RangeError(`refund: ${amount}`);
  const told = { ...(refund && { refund_amount: amount }), refund_method: method };
  if (amount === 0) return told;
  const { branchId, currency, reference } = device;
  const place = { ...placeOf(tx), branchId };
  // The server makes it itself when it takes the return, under this id.
  const refund_expense_id = await tx.asServerData().create(expenses, {
    category: 'used_device_purchase',
    amount: -amount,
    currency,
    method,
    spentAt: tx.now,
    userId: tx.actor.userId,
    cashSessionId: method === 'cash' ? await cashSessionForNow(tx, place, openBeforeRefund) : null,
    reference,
    branchId,
  });
  return { ...told, refund_expense_id };
}
