import { sumOf } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import {
  type CaseBalance,
  canWriteOff,
  readCaseBalance,
  readCustomerMoney,
} from '#features/payments/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { whoStayed } from '../customers/who-stayed.ts';
import { Refusal } from '../http/refusal.ts';
import { requireSeen } from '../http/require-seen.ts';
import { bookPayment, type NewPayment } from '../rules/money/book-payment.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { amountIn, idIn, reasonIn, wasListed } from './request-fields.ts';
import { shopCurrency } from './workplace.ts';

/** Writes off a debt: of one repair, or of all the customer's finished repairs that the member was shown. */
export async function writeOff(shop: ShopWriter, member: Member, body: JsonObject): Promise<string[]> {
  const reason = reasonIn(body);
  const caseId = optional(body, 'case_id', 'text');
  if (caseId === undefined) {
    const customerId = await whoStayed(shop, required(body, 'customer_id', 'text'));
    const { openCases } = await readCustomerMoney(shop.tx, shop, customerId);
    const given = openCases.filter((repair) => canWriteOff(repair) && wasListed(body, repair.caseId));
    requireSeen(body, { amount: sumOf(given, ({ balance }) => balance) });
    const booked: string[] = [];
    for (const repair of given) {
      booked.push(await giveUp(shop, member, repair, { amount: repair.balance, reason }));
    }
    return booked;
  }
  const repair = await readCaseBalance(shop.tx, shop, caseId);
  if (!repair) throw new Refusal(404, 'not_found');
  const amount = body.amount === undefined ? repair.balance : amountIn(body);
  if (!canWriteOff(repair) || amount > repair.balance) throw new Refusal(422, 'write_off_not_allowed');
  return [await giveUp(shop, member, repair, { id: idIn(body), amount, reason })];
}

async function giveUp(
  shop: ShopWriter,
  member: Member,
  { caseId, customerId, branchId }: CaseBalance,
  loss: { readonly id?: string; readonly amount: number; readonly reason: string },
): Promise<string> {
  const currency = await shopCurrency(shop);
  const payment: NewPayment = { ...loss, type: 'write_off', caseId, customerId, branchId, currency };
  return bookPayment(shop, member, payment, [{ caseId, amount: loss.amount }]);
}
