import type { JsonObject } from '#core/data/json.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { currencyOf } from '#core/money/currency.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import {
  type CaseBalance,
  type CustomerMoney,
  owedBy,
  paymentSettingsOf,
  readCustomerMoney,
  stampDutyFor,
} from '#features/payments/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { whoStayed } from '../customers/who-stayed.ts';
import { Refusal } from '../http/refusal.ts';
import { requireSeen } from '../http/require-seen.ts';
import { bookPayment } from '../rules/money/book-payment.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { amountIn, idIn, methodIn, wasListed } from './request-fields.ts';
import { shopCurrency, whereBookedBy } from './workplace.ts';

/**
 * Takes one payment from a customer for everything that they owe, beginning with what the member was shown. What their
 * repairs do not use becomes credit, which then pays their unpaid sales.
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
  const isManual = required(body, 'allocation', 'text') === 'manual';
  const paid = isManual
    ? payOff(amount, debtsAsked(required(body, 'allocations', 'list'), money.openCases))
    : payOff(amount, inOrder(body, money));
  const shares = paid.flatMap(({ caseId, share }) => (caseId === undefined ? [] : { caseId, amount: share }));
  const owed = owedBy(money);
  const type = owed === 0 ? 'deposit' : amount < owed ? 'partial' : 'final';
  const currency = await shopCurrency(shop);
  const { stampDuty } = paymentSettingsOf(
    await readTenantSettings(shop.tx, shop.tenantId),
    currencyOf(currency),
  );
  const stampDutyAmount = stampDutyFor({ amount, method, type }, stampDuty);
  requireSeen(body, { stamp_duty_amount: stampDutyAmount });
  const payment = {
    customerId,
    amount,
    stampDutyAmount,
    method,
    type,
    currency,
    id: idIn(body),
    ...(await whereBookedBy(member, shop, body, { method })),
    reference: trimToNull(optional(body, 'reference', 'text')),
    note: trimToNull(optional(body, 'note', 'text')),
  } as const;
  const booked = [await bookPayment(shop, member, payment, shares)];
  for (const { saleId, owed, share } of paid) {
    if (saleId === undefined) continue;
    const spent = {
      customerId,
      branchId: payment.branchId,
      currency,
      saleId,
      amount: share,
      method: 'customer_credit',
    } as const;
    booked.push(await bookPayment(shop, member, { ...spent, type: share < owed ? 'partial' : 'final' }));
  }
  return booked;
}

/** What is owed for a repair or for a sale. */
interface Debt {
  readonly caseId?: string;
  readonly saleId?: string;
  readonly owed: number;
}

/** Repairs before sales, each the oldest first. Debts that the member was not shown come last. */
function inOrder(body: JsonObject, { openCases, unpaidSales }: CustomerMoney): Debt[] {
  const debts: Debt[] = [...openCases.map(debtOf), ...unpaidSales];
  const isListed = ({ caseId, saleId }: Debt) => wasListed(body, String(caseId ?? saleId));
  return [...debts.filter(isListed), ...debts.filter((debt) => !isListed(debt))];
}

const debtOf = ({ caseId, balance }: CaseBalance): Debt => ({ caseId, owed: balance });

/** Pays the first debt in full before the next. */
function payOff(amount: number, debts: readonly Debt[]): (Debt & { readonly share: number })[] {
  let left = amount;
  return debts.flatMap((debt) => {
    const share = Math.min(left, debt.owed);
    left -= share;
    return share > 0 ? [{ ...debt, share }] : [];
  });
}

/**
 * The amounts that the member chose for each repair, limited to what is still owed. Another device may have taken a
 * payment since.
 */
function debtsAsked(asked: readonly unknown[], openCases: readonly CaseBalance[]): Debt[] {
  return asked.map(asObject).flatMap((allocation) => {
    const repair = openCases.find(({ caseId }) => caseId === allocation.case_id);
    return repair ? [{ ...debtOf(repair), owed: Math.min(repair.balance, amountIn(allocation)) }] : [];
  });
}
