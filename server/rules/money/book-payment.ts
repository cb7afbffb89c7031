import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { type Member, ownDeviceIdOf } from '../../accounts/member.ts';
import type { ShopValues, ShopWriter } from '../../store/shop-writer.ts';
import { nextNumber } from '../document-numbers.ts';
import { noteShare } from './known-shares.ts';

type Kept = 'number' | 'receivedBy' | 'receivedAt' | 'createdBy' | 'originDeviceId';
export type NewPayment = Omit<ShopValues<typeof payments>, Kept> & {
  readonly receivedAt?: number;
  /** Where it was reserved along with others. */
  readonly number?: string;
};

/** What of a payment a repair uses, below zero where the repair gives it back. */
export type Share = Pick<ShopValues<typeof paymentAllocations>, 'caseId' | 'amount' | 'kind'>;

/** Writes money that the server moves for a member, and the repairs that it is for. Gives the payment's id. */
export async function bookPayment(
  shop: ShopWriter,
  member: Pick<Member, 'tenantId' | 'userId' | 'deviceId' | 'ownDeviceId'>,
  payment: NewPayment,
  shares: readonly Share[] = [],
): Promise<string> {
  // It counts among the money of the device where it changed hands.
  const made = { createdBy: member.userId, originDeviceId: ownDeviceIdOf(member) };
  const paymentId = await shop.create(payments, {
    receivedAt: shop.now,
    ...payment,
    ...made,
    number: payment.number ?? (await nextNumber(shop, member, 'payment_number')),
    receivedBy: member.userId,
  });
  const { branchId } = payment;
  for (const share of shares) {
    await noteShare(shop, await shop.create(paymentAllocations, { ...share, ...made, paymentId, branchId }));
  }
  return paymentId;
}
