import { sumOf } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { type CaseBalance, owedBy, readCustomerMoney } from '#features/payments/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { whoStayed } from '../customers/who-stayed.ts';
import { Refusal } from '../http/refusal.ts';
import { bookPayment, type Share } from '../rules/money/book-payment.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { amountIn, idIn, methodIn } from './request-fields.ts';
import { drawerOf, shopCurrency, workingBranch } from './workplace.ts';

/**
 * Takes one payment from a customer for everything that they owe. What is left after their repairs becomes credit,
 * which then pays their unpaid sales.
 */
export async function takeFromCustomer(
  payerId: string,
  shop: ShopWriter,
  member: Member,
  body: JsonObject,
): Promise<string[]> {
  const customerId = await whoStayed(shop, payerId);
  const [customer] = await shop.find(customers, sql`id = ${customerId}`);
  if (!customer) throw new Refusal(404, 'not_found');
  const amount = amountIn(body);
  const method = await methodIn(shop, body);
  const money = await readCustomerMoney(shop.tx, shop, customerId);
  const { openCases } = money;
  const isManual = required(body, 'allocation', 'text') === 'manual';
  const shares = isManual
    ? sharesAsked(required(body, 'allocations', 'list'), amount, openCases)
    : spreadOverCases(amount, openCases);
  // Cash goes into the drawer of the branch where it is paid, even if the repairs belong to another one.
  const branchId = await workingBranch(shop, member, body);
  const owed = owedBy(money);
  const payment = {
    customerId,
    branchId,
    amount,
    method,
    id: idIn(body),
    type: owed === 0 ? 'deposit' : amount < owed ? 'partial' : 'final',
    currency: await shopCurrency(shop),
    cashSessionId: await drawerOf(shop, member, method, branchId),
    reference: trimToNull(optional(body, 'reference', 'text')),
    note: trimToNull(optional(body, 'note', 'text')),
  } as const;
  const booked = [await bookPayment(shop, member, payment, shares)];
  if (isManual) return booked;
  let left = amount - sumOf(shares, (share) => share.amount);
  const { currency } = payment;
  for (const { saleId, owed } of money.unpaidSales) {
    if (left === 0) break;
    const share = Math.min(left, owed);
    left -= share;
    const spent = {
      customerId,
      branchId,
      currency,
      saleId,
      amount: share,
      method: 'customer_credit',
    } as const;
    booked.push(await bookPayment(shop, member, { ...spent, type: share < owed ? 'partial' : 'final' }));
  }
  return booked;
}

/** Pays the oldest repairs first, each in full before the next. */
function spreadOverCases(
  amount: number,
  openCases: readonly Pick<CaseBalance, 'caseId' | 'balance'>[],
): Share[] {
  let left = amount;
  return openCases.flatMap(({ caseId, balance }) => {
    const share = Math.min(left, balance);
    left -= share;
    return share > 0 ? [{ caseId, amount: share }] : [];
  });
}

/**
 * The amounts that the member chose for each repair, limited to what is still owed. Another device may have taken a
 * payment since.
 */
function sharesAsked(asked: readonly unknown[], amount: number, openCases: readonly CaseBalance[]): Share[] {
  const wanted = asked.map(asObject).flatMap((allocation) => {
    const repair = openCases.find(({ caseId }) => caseId === allocation.case_id);
    return repair ? [{ ...repair, balance: Math.min(repair.balance, amountIn(allocation)) }] : [];
  });
  return spreadOverCases(amount, wanted);
}
