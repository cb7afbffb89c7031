import { dataIn } from '#core/api/own-answer.ts';
import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { InvalidAnswerError } from '#core/data/json-fields.ts';
import type { Transaction } from '#core/db/database.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { storeAnsweredRows } from '#core/sync/pull/answered-rows.ts';

/**
 * The rows in the server's answer after it has moved money: payments, and the new totals of repairs and customers.
 */
export interface BookedMoney {
  readonly payments: readonly JsonObject[];
  /** Which repairs use the payments. Without them, the payments would look like credit until the next sync. */
  readonly allocations: readonly JsonObject[];
  readonly cases: readonly JsonObject[];
  readonly customers: readonly JsonObject[];
}

/**
 * Reads the server's answer, which names the payment that was asked for by its `id`. If there may have been nothing to book, it
 * may also name none. Other missing parts are no error: the money has moved, and the next sync brings the rest.
 */
export function readBookedMoney(answer: unknown, id: string, mayBeNone = false): BookedMoney {
  const data = dataIn(answer);
  const payments = rowsIn(data.payments) ?? rowsIn([data])!;
  const isNone = mayBeNone && 'payments' in data && payments.length === 0;
  if (!isNone && !payments.some((payment) => payment.id === id))
    throw new InvalidAnswerError('expected the payment');
  return {
    payments,
    allocations: rowsIn(data.allocations) ?? [],
    cases: (rowsIn(data.cases) ?? []).map(({ id, billed_total, paid_total, balance }) =>
      known({ id, billed_total, paid_total, balance }),
    ),
    customers: rowsIn([data.customer])!.map(({ id, balance, debts, credit }) =>
      known({ id, balance_cache: balance, debt_total: debts, credit_cache: credit }),
    ),
  };
}

/** Stores these rows, so that the money shows without waiting for the next sync. */
export async function storeBookedMoney(
  tx: Transaction,
  booked: BookedMoney,
  tenantId: string,
): Promise<void> {
  const complete = (rows: readonly JsonObject[]) =>
    rows.map((row) => ({
      updated_at: row.created_at ?? row.received_at,
      ...row,
      tenant_id: tenantId,
    }));
  const takenBack = booked.payments
    .filter((row) => typeof row.reversed_payment_id === 'string')
    .map((row) => ({ id: row.reversed_payment_id, is_reversed: true }));
  await storeAnsweredRows(tx, payments, complete(booked.payments));
  await storeAnsweredRows(tx, paymentAllocations, complete(booked.allocations));
  await storeAnsweredRows(tx, payments, takenBack, { onlyKnown: true });
  await storeAnsweredRows(tx, cases, booked.cases, { onlyKnown: true });
  await storeAnsweredRows(tx, customers, booked.customers, { onlyKnown: true });
}

function rowsIn(list: unknown): JsonObject[] | undefined {
  if (!Array.isArray(list)) return undefined;
  return list.filter(isJsonObject).filter(({ id }) => typeof id === 'string');
}

function known(values: JsonObject): JsonObject {
  return Object.fromEntries(Object.entries(values).filter(([, value]) => (value ?? null) !== null));
}
