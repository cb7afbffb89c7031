import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { type Member, ownDeviceIdOf } from '../../accounts/member.ts';
import { book } from '../../exports/bookings.ts';
import type { ShopValues, ShopWriter } from '../../store/shop-writer.ts';
import { nextNumber } from '../document-numbers.ts';
import { noteShare } from './known-shares.ts';

type Kept = 'number' | 'receivedBy' | 'receivedAt' | 'createdBy' | 'originDeviceId';
export type NewPayment = Omit<ShopValues<typeof payments>, Kept> & {
  readonly receivedAt?: number;
  /** Only if the number was reserved before. */
  readonly number?: string;
};

/** The part of a payment that goes to a repair. Negative if the repair gives it back. */
export type Share = Pick<ShopValues<typeof paymentAllocations>, 'caseId' | 'amount' | 'kind'>;

/** Creates a payment for a member, and assigns it to repairs. Returns its id. */
export async function bookPayment(
  shop: ShopWriter,
  member: Pick<Member, 'tenantId' | 'userId' | 'deviceId' | 'ownDeviceId'>,
  payment: NewPayment,
  shares: readonly Share[] = [],
): Promise<string> {
  // The payment counts for the cash register of the device that asked for it.
  const made = { createdBy: member.userId, originDeviceId: ownDeviceIdOf(member) };
  const paymentId = await shop.create(payments, {
    receivedAt: shop.now,
    ...payment,
    ...made,
    number: payment.number ?? (await nextNumber(shop, member, 'payment_number')),
    receivedBy: member.userId,
  });
  await book(shop, paymentId);
  const { branchId } = payment;
  for (const share of shares) {
    await noteShare(shop, await shop.create(paymentAllocations, { ...share, ...made, paymentId, branchId }));
  }
  return paymentId;
}
