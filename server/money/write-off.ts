/*
 * Books the loss when a shop gives up money that it is owed. A request with a `case_id` concerns
 * one repair, wholly or in part; without it, the debts of a customer that the request lists are
 * given up one by one. Both paths hold the current figures against what the member saw before
 * anything is booked, and both end in a payment of type `write_off` in the shop's currency.
 */
import { sumOf } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import {
  canWriteOff,
  debtsToWriteOff,
  readCaseBalance,
  readCustomerMoney,
} from '#features/payments/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { whoStayed } from '../customers/who-stayed.ts';
import { Refusal } from '../http/refusal.ts';
import { requireSeen } from '../http/require-seen.ts';
import { bookPayment } from '../rules/money/book-payment.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { amountIn, idIn, reasonIn, wasListed } from './request-fields.ts';
import { shopCurrency } from './workplace.ts';

/** Writes off a debt: of one repair, or all that the member was shown of what a customer owes. */
export async function writeOff(shop: ShopWriter, member: Member, body: JsonObject): Promise<string[]> {
  const reason = reasonIn(body);
  const caseId = optional(body, 'case_id', 'text');
  if (caseId === undefined) {
    const customerId = await whoStayed(shop, required(body, 'customer_id', 'text'));
    const debts = debtsToWriteOff(await readCustomerMoney(shop.tx, shop, customerId));
    // A debt that the request does not list stays open. The others are added up for the check:
    // debts of 300 and 200 must have been seen as 500.
    const given = debts.filter(({ id }) => wasListed(body, id));
    requireSeen(body, { amount: sumOf(given, ({ owed }) => owed) });
    const booked: string[] = [];
    for (const { owed: amount, caseId, saleId, branchId } of given) {
      // The request brings one id, which goes to the first payment; each further one needs its
      // own.
      const id = booked.length === 0 ? idIn(body) : newId(shop.now);
      booked.push(await giveUp(shop, member, { id, customerId, caseId, saleId, branchId, amount, reason }));
    }
    return booked;
  }
  const repair = await readCaseBalance(shop.tx, shop, caseId);
  if (!repair) throw new Refusal(404, 'not_found');
  // Without an amount, the whole balance goes. With a balance of 500, an amount of 600 is refused.
  const amount = body.amount === undefined ? repair.balance : amountIn(body);
  if (!canWriteOff(repair) || amount > repair.balance) throw new Refusal(422, 'write_off_not_allowed');
  requireSeen(body, { balance: repair.balance });
  const { customerId, branchId } = repair;
  return [await giveUp(shop, member, { id: idIn(body), customerId, caseId, branchId, amount, reason })];
}

interface Loss {
  readonly id: string;
  readonly customerId: string;
  readonly caseId: string | null;
  readonly saleId?: string | null;
  readonly branchId: string | null;
  readonly amount: number;
  readonly reason: string;
}

async function giveUp(shop: ShopWriter, member: Member, loss: Loss): Promise<string> {
  const { caseId, amount } = loss;
  const payment = { ...loss, type: 'write_off', currency: await shopCurrency(shop) } as const;
  // A debt that belongs to no repair is booked with an empty list here.
  return bookPayment(shop, member, payment, caseId === null ? [] : [{ caseId, amount }]);
}
