/*
 * Copies a customer's rows by writing them once as JSON text, swapping the ids in that text and
 * saving the result. An id is replaced wherever it occurs, so the rows of a copy refer to each
 * other just as the first ones do.
 */
import { newId } from '#core/data/new-id.ts';
import { asStored } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Customer } from './actions.ts';

const ofCases = (id: string) => sql`case_id IN (SELECT id FROM ${cases} WHERE customer_id = ${id})`;

/** Everything that belongs to a customer, and how to find it. */
const belongings = [
  [customers, (id: string) => sql`id = ${id}`],
  [cases, (id: string) => sql`customer_id = ${id}`],
  [caseCycles, ofCases],
  [caseItems, ofCases],
  [sales, (id: string) => sql`customer_id = ${id}`],
  [payments, (id: string) => sql`customer_id = ${id}`],
  [paymentAllocations, ofCases],
] as const;

/** Copies a customer with all of their repairs and payments. */
export async function copyCustomer(shop: ShopWriter, customer: Customer, count: number): Promise<Customer[]> {
  const rows = new Map<SyncedTable, { readonly id: string }[]>();
  for (const [table, where] of belongings) {
    rows.set(table, (await shop.find(asStored(table), where(customer.id))) as { id: string }[]);
  }
  // Ids from other tables are not collected, so the copies keep referring to the same outside
  // rows.
  const ids = [...rows.values()].flat().map(({ id }) => id);
  const written = JSON.stringify({ customer, rows: [...rows.values()] });
  const copies: Customer[] = [];
  for (let index = 0; index < count; index++) {
    // One new id stands in for an old one throughout the text. So a case and the case_id of its
    // items stay equal, and the ready and pending ids in the returned customer change with them.
    const copied = ids.reduce((text, id) => text.replaceAll(id, newId()), written);
    const copy = JSON.parse(copied) as { customer: Customer; rows: never[][] };
    // A Map keeps the order of insertion, so a place in the JSON array matches its table, and
    // customers and cases are written before the rows that point to them.
    for (const [place, table] of [...rows.keys()].entries()) {
      if (copy.rows[place]!.length > 0) await shop.createAll(table, copy.rows[place]!);
    }
    copies.push(copy.customer);
  }
  return copies;
}
