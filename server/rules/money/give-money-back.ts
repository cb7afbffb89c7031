import type { PaymentMethod } from '#core/codes/payments.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { openCashSessionId } from '#features/cash-register/data/sessions/open-cash-session.ts';
import type { Member } from '../../accounts/member.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { caseTotals } from '../cases/case-totals.ts';
import { bookPayment } from './book-payment.ts';

type Repair = Row<typeof cases>;

/**
 * What a cancelled repair was paid and does not cost returns to its customer: as money, or as credit for another time.
 * The latest payments go back first.
 */
export async function giveMoneyBack(
  shop: ShopWriter,
  member: Member,
  { id: caseId }: Repair,
  { asRefund, at }: { asRefund: boolean; at: number },
): Promise<void> {
  await caseTotals.bringUpToDate(shop, [caseId]);
  const repair = (await shop.read(cases, caseId))!;
  let left = -repair.balance;
  const allocated = groupBy(
    await shop.find(paymentAllocations, sql`case_id = ${caseId}`),
    (a) => a.paymentId,
  );
  const paid = await shop.find(payments, sql`id IN ${[...allocated.keys()]}`);
  for (const payment of paid.sort((a, b) => b.receivedAt - a.receivedAt)) {
    const amount = Math.min(
      left,
      sumOf(allocated.get(payment.id)!, (allocation) => allocation.amount),
    );
    if (amount <= 0) continue;
    left -= amount;
    // Credit that was spent can only come back as a payment of its own.
    if (asRefund || payment.method === 'customer_credit') {
      await refund(shop, member, repair, { amount, method: payment.method, at });
    } else {
      const share = { caseId, amount: -amount, branchId: repair.branchId };
      await shop.create(paymentAllocations, { ...share, paymentId: payment.id, kind: 'release_to_credit' });
    }
  }
}

async function refund(
  shop: ShopWriter,
  member: Member,
  { id: caseId, customerId, branchId, currency, cancelNote }: Repair,
  { amount, method, at }: { amount: number; method: PaymentMethod | null; at: number },
): Promise<void> {
  const { tenantId } = shop;
  const drawer = { tenantId, branchId, deviceId: member.deviceId };
  const payment = {
    ...({ type: 'refund', amount: -amount, receivedAt: at, reason: cancelNote } as const),
    ...{ caseId, customerId, branchId, currency, method },
    cashSessionId: method === 'cash' ? await openCashSessionId(shop.tx, drawer) : null,
  };
  await bookPayment(shop, member, payment, [{ caseId, amount: -amount }]);
}
