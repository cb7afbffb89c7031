/*
 * Books the money side of a used device while the server applies a pushed operation. A purchase
 * becomes an expense, and a refund by the seller becomes an expense with a negative amount under
 * the same category and reference. Both go through one function that creates the expense and puts
 * it in the cash drawer. Amounts are checked before anything is written here, and a violation is
 * thrown as a refusal or a conflict.
 */
import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { isValidId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import type { WholeRow } from '#core/db/table.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { isMoveOffered } from '#features/used-devices/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { toldDrawer } from '../money/workplace.ts';
import { putInDrawer } from '../rules/money/put-in-drawer.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { Step } from '../sync/apply-operation.ts';
import { Conflict } from '../sync/conflict.ts';
import type { PushOperation } from '../sync/operation.ts';
import { madeAtOf } from '../sync/server-time.ts';

type Device = WholeRow<typeof usedDevices>;

/**
 * Records the expense when the shop buys a used device, or the repayment when the seller takes it back. The server
 * creates it together with the purchase or return, so that both are accepted or refused together.
 */
export const usedDeviceStep: Step = async (shop, operation, member, before) => {
  const device = (await shop.read(usedDevices, operation.entity_id))!;
  if (operation.op === 'create') await payForDevice(shop, operation, device);
  // The move is judged by the row as it was before the operation, because its old status decides
  // whether the move is allowed.
  if (operation.op === 'transition') await moveOn(shop, member, operation, before as Device);
};

async function payForDevice(shop: ShopWriter, operation: PushOperation, device: Device): Promise<void> {
  const { expenseId, purchasePrice, purchasedAt } = device;
  if (purchasePrice <= 0) throw new Refusal(422, 'amount_invalid');
  const cashSessionId = await writeExpense(shop, operation, device, {
    id: expenseId,
    amount: purchasePrice,
    method: 'cash',
    spentAt: purchasedAt,
    branchId: device.branchId,
    cashSessionId: device.cashSessionId,
  });
  // The device takes over the cash session that the stored expense ended up with, so that the two
  // rows agree.
  await shop.updateIfChanged(usedDevices, device, { cashSessionId });
}

async function moveOn(
  shop: ShopWriter,
  member: Member,
  operation: PushOperation,
  device: Device,
): Promise<void> {
  const { changes, meta } = operation;
  // Defaults replace only missing fields. An amount sent as null counts as 0 further down and is
  // refused if there is an expense id.
  const { refund_amount: amount = 0, refund_expense_id: id = null, refund_method: method } = meta ?? {};
  const isDone = device.status === changes.status;
  // A device that already has the wanted status passes, because a second member may report the
  // same return.
  if (!isDone && !isMoveOffered(device.status, changes.status)) throw new Refusal(422, 'invalid_transition');
  // Without an expense id no refund is claimed, and the change of status stands alone.
  if (id === null) return;
  // Another member has already recorded the same return. The money must not be booked twice, unless this member has heard of that
  // and says that the seller paid them as well.
  if (isDone && meta?.from !== device.status) throw new Conflict('stale_status');
  // Only a return to the seller can bring money back. Text that is not a number becomes NaN, which
  // is not above 0, and is refused too.
  const isSound = changes.status === 'returned_to_seller' && Number(amount) > 0;
  if (!isSound || Number(amount) > device.purchasePrice) throw new Refusal(422, 'amount_invalid');
  const ofSeller = sql`reference = ${device.reference} AND category = 'used_device_purchase' AND amount < 0 AND voided_at IS NULL`;
  // Repayments are stored as negative amounts, so the sum is turned round. For a device bought at
  // 500 with one expense of -300, repaid is 300: another 200 is accepted, but 250 would make 550
  // and is refused.
  const repaid = -sumOf(await shop.find(expenses, ofSeller), (expense) => expense.amount);
  if (repaid + Number(amount) > device.purchasePrice) throw new Refusal(422, 'refund_exceeds_paid');
  const { branchId = device.branchId, cashSessionId } = await toldDrawer(shop, member, meta ?? {});
  // The amount is negated here, so that the repayment offsets the purchase. An unknown method
  // counts as cash.
  await writeExpense(shop, operation, device, {
    id: String(id),
    amount: -Number(amount),
    method: paymentMethods.read(method) ?? 'cash',
    spentAt: madeAtOf(operation, shop),
    branchId,
    cashSessionId,
  });
}

interface Paid {
  readonly id: string | null;
  /**
   * Positive for a purchase, negative for money that the seller pays back.
   */
  readonly amount: number;
  readonly method: PaymentMethod;
  readonly spentAt: number;
  readonly branchId: string | null;
  readonly cashSessionId: string | null;
}

/** Creates the expense with the id that the device chose. Returns its cash session. */
async function writeExpense(
  shop: ShopWriter,
  { user_id: userId, device_id: originDeviceId }: PushOperation,
  { reference, currency }: Device,
  { id, cashSessionId, ...paid }: Paid,
): Promise<string | null> {
  if (id === null || !isValidId(id)) throw new Refusal(422, 'validation_failed', { detail: 'expense_id' });
  // An id that is already taken is a conflict, so an existing expense is never overwritten.
  if (await shop.read(expenses, id)) throw new Conflict('id_conflict');
  // Only cash belongs to a cash session; for other methods the session is dropped, even if one was
  // given.
  await shop.create(expenses, {
    ...paid,
    id,
    category: 'used_device_purchase',
    currency,
    reference,
    userId,
    createdBy: userId,
    originDeviceId,
    cashSessionId: paid.method === 'cash' ? cashSessionId : null,
  });
  // Needs the row to exist, as it finds the expense by a condition on its id.
  await putInDrawer(shop, sql`m.id = ${id}`);
  // Read again after the drawer step, so that the caller gets the session as stored and not the
  // one that was passed in.
  return (await shop.read(expenses, id))!.cashSessionId;
}
