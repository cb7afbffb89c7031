import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { boolean, money, string, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { givenUpOf, givenUpSince } from '#core/money/given-up.ts';
import { unpaid } from '#core/money/unpaid-repairs.ts';
import { queryOfCase, shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { readCustomerCredit } from './customer-credit.ts';
import { listUnpaidSales, type UnpaidSale } from './unpaid-sales.ts';

const fields = {
  ...pick(cases, 'customerId', 'status', 'branchId'),
  ...pick(cases, 'billedTotal', 'paidTotal', 'balance'),
};

const shape = {
  caseId: uuid(),
  ...fields,
  reference: string(),
  /** The customer has not accepted a price yet, so whatever they pay now is a deposit. */
  beforeAgreement: boolean(),
  /** The part of the price that was written off. `paidTotal` includes it. */
  givenUp: money(),
  givenUpLately: money(),
};

/** The cost of a repair and what of it is paid, in centimes. */
export interface CaseBalance extends Omit<Shaped<typeof shape>, 'givenUpLately'> {
  readonly isClosed: boolean;
  /** What of the written-off part the customer can still pay after all: more than the balance goes there first. */
  readonly stillPayable: number;
}

/** All that a customer owes. */
interface Debts {
  /** Repairs that are not fully paid, the oldest first. */
  readonly openCases: readonly CaseBalance[];
  readonly unpaidSales: readonly UnpaidSale[];
  /** What they owe besides, for repairs and sales that this device does not have, such as those of another branch. */
  readonly owedElsewhere: number;
}

/** A customer's debts and their credit. */
export interface CustomerMoney extends Debts {
  readonly credit: number;
}

export const noCustomerMoney: CustomerMoney = {
  openCases: [],
  unpaidSales: [],
  owedElsewhere: 0,
  credit: 0,
};

/** All that a customer owes, in centimes. */
export function owedBy({ openCases, unpaidSales, owedElsewhere }: Debts): number {
  return sumOf(openCases, ({ balance }) => balance) + sumOf(unpaidSales, ({ owed }) => owed) + owedElsewhere;
}

export const caseBalanceProvider = queryOfCase('caseBalance', undefined, readCaseBalance);

export async function readCaseBalance(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<CaseBalance | undefined> {
  return (await readBalances(read, tenantId, sql`c.id = ${caseId}`))[0];
}

export const customerMoneyProvider = shopQueryBy('customerMoney', noCustomerMoney, readMoneyOfCustomer);

/**
 * A customer's account on a device, which may lack the repairs and payments of other branches. The row of the customer
 * counts them all.
 */
async function readMoneyOfCustomer(read: Reader, shop: OfShop, customerId: string): Promise<CustomerMoney> {
  const [debts, customer] = await Promise.all([
    readDebts(read, shop, customerId),
    readRow(read, customers, shop.tenantId, customerId),
  ]);
  const { debtTotal = 0, creditCache: credit = 0 } = customer ?? {};
  return { ...debts, owedElsewhere: Math.max(0, debtTotal - owedBy(debts)), credit };
}

/** The same, added up from the repairs, sales and payments in this database. */
export async function readCustomerMoney(
  read: Reader,
  shop: OfShop,
  customerId: string,
): Promise<CustomerMoney> {
  const [debts, credit] = await Promise.all([
    readDebts(read, shop, customerId),
    readCustomerCredit(read, shop, customerId),
  ]);
  return { ...debts, credit };
}

async function readDebts(read: Reader, { tenantId }: OfShop, customerId: string): Promise<Debts> {
  const [openCases, unpaidSales] = await Promise.all([
    readBalances(read, tenantId, sql`c.customer_id = ${customerId} AND ${unpaid}`),
    listUnpaidSales(read, { tenantId }, customerId),
  ]);
  return { openCases, unpaidSales, owedElsewhere: 0 };
}

async function readBalances(read: Reader, tenantId: string, condition: Sql): Promise<CaseBalance[]> {
  // The devices of a repair can arrive later than the repair: until then, none has a price.
  const rows = await read.all(
    sql`SELECT ${namesOf(fields, 'c')}, ${shownReferenceIn(sql`c.current_cycle`)} AS reference, c.id AS case_id, c.status = 'pending' OR c.status = 'inspected' AND (
            SELECT coalesce(max(i.decision = 'pending') AND NOT max(i.decision = 'accepted'), 1) FROM ${caseItems} i
            WHERE i.case_id = c.id AND i.deleted_at IS NULL AND (c.current_cycle_id IS NULL OR i.case_cycle_id = c.current_cycle_id)
          ) AS before_agreement,
          ${givenUpOf(sql`c.id`)} AS given_up, ${givenUpOf(sql`c.id`, givenUpSince)} AS given_up_lately
        FROM ${cases} c WHERE ${liveRowsOf(tenantId, 'c')} AND ${condition} ORDER BY c.received_at, c.id`,
    shape,
  );
  return rows.map(({ givenUpLately, ...row }) => {
    const isClosed = isClosedStatus(row.status);
    return { ...row, isClosed, stillPayable: isClosed ? row.givenUp : givenUpLately };
  });
}
