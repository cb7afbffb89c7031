import { mayAny, type Permission } from '#core/auth/permissions.ts';
import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { Operation } from '#core/db/table.ts';

/** One of them is enough. */
type AnyOf = readonly Permission[];

/** An operation, or what it does more exactly: the status that it leads to, or the kind of row that it makes. */
type Deed = Operation | `${Operation} ${string}`;

const always = (anyOf: AnyOf) => ({ create: anyOf, update: anyOf, delete: anyOf, transition: anyOf });
const worksOnRepairs: AnyOf = ['cases.create', 'cases.edit', 'cases.change_status'];

/**
 * What it takes to do something anew that a colleague did, by table. An action often writes several, such as an intake its
 * customer: who may do it finds one of their rights in each. What has no line here is for who sets up the shop.
 */
const rightsToDo: Readonly<Record<string, Readonly<Partial<Record<Deed, AnyOf>>>>> = {
  cases: {
    create: ['cases.create'],
    update: ['cases.edit'],
    delete: ['cases.delete'],
    transition: ['cases.change_status'],
    // A diagnosis, or another price after it.
    'transition inspected': ['cases.edit', 'cases.change_status'],
    'transition cancelled': ['cases.cancel'],
    'transition pending': ['cases.reopen'],
  },
  case_cycles: { create: ['cases.create', 'cases.reopen'] },
  case_items: {
    create: ['cases.create', 'cases.edit', 'cases.reopen'],
    update: ['cases.edit', 'cases.change_status'],
    delete: ['cases.edit'],
  },
  case_contacts: { create: ['cases.edit', 'cases.change_status'] },
  quote_versions: { create: ['cases.set_price'], update: ['cases.edit', 'cases.change_status'] },
  case_parts: always(['cases.edit']),
  case_notes: { create: worksOnRepairs, update: ['cases.edit'], delete: ['cases.delete'] },
  messages: always(worksOnRepairs),
  attachments: always(worksOnRepairs),
  item_secrets: always(worksOnRepairs),

  customers: { ...always(['customers.manage']), create: ['customers.manage', 'cases.create'] },
  customer_phones: { ...always(['customers.manage']), create: ['customers.manage', 'cases.create'] },

  parts: always(['parts.manage']),
  part_categories: always(['parts.manage']),
  suppliers: always(['parts.manage']),
  stock_movements: {
    create: ['stock.adjust'],
    'create purchase': ['parts.manage'],
    'create case_use': ['cases.edit'],
    'create case_return': ['cases.edit'],
    'create sale': ['sales.create'],
    'create sale_return': ['sales.void'],
  },
  inventory_counts: always(['stock.adjust']),
  inventory_count_lines: always(['stock.adjust']),

  // Dropped, a payment leaves money in the till that nobody knows of. So those who take none leave it to others, also where
  // it came with an intake or a sale.
  payments: {
    create: ['payments.create'],
    'create refund': ['payments.refund'],
    'create write_off': ['payments.write_off'],
    'create reversal': ['sales.void'],
    delete: ['payments.delete'],
  },
  payment_allocations: { create: ['payments.create'] },
  cash_sessions: always(['cash.manage']),
  expenses: always(['expenses.manage']),

  sales: { create: ['sales.create'], update: ['sales.void'] },
  sale_lines: { create: ['sales.create'] },
  quotes: always(['quotes.manage']),
  quote_items: always(['quotes.manage']),
  quote_lines: always(['quotes.manage']),
  used_devices: always(['used_devices.manage']),
};

/** An operation as the server is told of it. */
interface Change {
  readonly entity: string;
  readonly op: string;
  readonly changes: JsonObject;
  readonly meta: JsonObject | null;
}

/**
 * Whether somebody with these rights may try again, or drop, what a colleague did and the server refused: only what they
 * could have done themselves.
 *
 *     maySettle(new Set(['cases.edit']), { entity: 'cases', op: 'delete', changes: {}, meta: null }) // false
 */
export function maySettle(rights: ReadonlySet<Permission>, change: Change): boolean {
  const { entity, op, changes } = change;
  const { status, type } = changes;
  const known: Readonly<Record<string, AnyOf | undefined>> = rightsToDo[entity] ?? {};
  const needed = known[`${op} ${status ?? type}`] ?? known[op] ?? ['settings.manage'];
  return (
    mayAny(rights, needed) &&
    (rights.has('cases.set_price') || !changesPrice(change)) &&
    (rights.has('payments.refund') || !handsMoneyOut(change))
  );
}

const prices: Readonly<Record<string, readonly string[]>> = {
  cases: ['estimated_price', 'extra_fees', 'extra_fee_lines'],
  case_items: ['labor_price', 'proposed_price', 'diagnosis_fee'],
};

function changesPrice({ entity, op, changes }: Change): boolean {
  return op === 'update' && (prices[entity] ?? []).some((price) => price in changes);
}

/** Whoever cancels a repair can give back at once what was paid for it. */
function handsMoneyOut({ meta }: Change): boolean {
  return objectOf(meta?.cancel).payment_handling === 'refund';
}
