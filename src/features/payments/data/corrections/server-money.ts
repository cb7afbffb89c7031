import { url } from '#core/api/url.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { service } from '#core/providers/index.ts';
import { type ServerAction, serverActionProvider } from '#core/sync/server-action.ts';
import type { RecordedPayment } from '../recorded-payment.ts';
import { findBooked } from './lost-answer.ts';
import { readBookedMoney, storeBookedMoney } from './store-booked-money.ts';

/** A payment of a customer that covers several debts. */
export interface CustomerPayment {
  readonly customerId: string;
  readonly amount: number;
  readonly method: PaymentMethod;
  /** The repair to be paid. Without it, the oldest debts are paid first. */
  readonly share?: { readonly caseId: string; readonly amount: number } | undefined;
  /** The repairs and sales that its author saw as unpaid. They are paid before any others. */
  readonly listed?: readonly string[];
  /** The stamp duty that the customer was asked for on top. */
  readonly seen?: { readonly stamp_duty_amount: number };
  readonly reference: string;
  readonly note: string;
}

export interface Refund {
  readonly customerId: string;
  /** Null for a refund of the customer's credit. */
  readonly caseId: string | null;
  readonly amount: number;
  readonly method: PaymentMethod;
  readonly reason: string;
  readonly reference: string;
  /** What could be refunded, and what the customer still owed, when somebody decided on it. */
  readonly seen?: SeenBalance | undefined;
}

interface SeenBalance {
  /** What could be refunded of the payments for the repair. */
  readonly refundable?: number | undefined;
  /** What was owed for the repair. */
  readonly balance?: number | undefined;
  /** The customer's credit. */
  readonly credit?: number | undefined;
}

/** The amount that was on the screen when somebody confirmed the action. */
interface SeenAmount {
  readonly amount: number;
}

interface SeenDebts extends Partial<SeenAmount> {
  /** The repairs and sales that the amount is owed for. No others are written off. */
  readonly listed?: readonly string[];
}

interface SeenReversal extends SeenAmount {
  /** What the customer was to owe again. */
  readonly owed?: number;
}

/**
 * Payments and refunds that only the server can make. Each call has an `id` that belongs to the opened form: sent
 * again after a lost answer, it still moves the money once.
 */
export type ServerMoney = ReturnType<typeof createServerMoney>;

interface Context {
  readonly server: ServerAction;
  /** The branch whose drawer the cash goes into or comes out of. */
  readonly branchId: () => string | undefined;
}

export const serverMoneyProvider = service('serverMoney', (ref) =>
  createServerMoney({
    server: ref.watch(serverActionProvider),
    branchId: () => ref.read(syncSessionProvider)?.branchId,
  }),
);

export function createServerMoney({ server, branchId }: Context) {
  async function book(path: string, id: string, body: JsonObject): Promise<RecordedPayment[]> {
    // Somebody else may just have given up all debts of a customer.
    const mayBeNone = body.id === undefined;
    const booked = await server.act({
      id,
      path,
      body,
      read: (answer) => readBookedMoney(answer, id, mayBeNone),
      store: storeBookedMoney,
      findMade: findBooked,
      isForSame(lost) {
        const { customer_id: customerId, case_id: caseId } = objectOf(lost.body);
        return customerId === body.customer_id && caseId === body.case_id;
      },
    });
    return booked.payments.map((payment) => ({
      id: String(payment.id),
      number: String(payment.number ?? ''),
    }));
  }

  const here = () => {
    const id = branchId();
    return id === undefined ? {} : { branch_id: id };
  };

  return {
    takeFromCustomer: ({ customerId, share, ...payment }: CustomerPayment, id: string) =>
      book(url`/api/v1/customers/${customerId}/payments`, id, {
        id,
        ...payment,
        allocation: share ? 'manual' : 'oldest_first',
        ...(share && { allocations: [{ case_id: share.caseId, amount: share.amount }] }),
        reference: trimToNull(payment.reference),
        note: trimToNull(payment.note),
        ...here(),
      }),
    refund: ({ customerId, caseId, amount, method, reason, reference, seen }: Refund, id: string) =>
      book('/api/v1/refunds', id, {
        id,
        amount,
        method,
        reason: reason.trim(),
        reference: trimToNull(reference),
        customer_id: customerId,
        case_id: caseId,
        seen,
        ...here(),
      }),
    writeOff: (caseId: string, amount: number, reason: string, id: string, seen?: SeenBalance) =>
      book('/api/v1/write-offs', id, { id, case_id: caseId, amount, reason: reason.trim(), seen }),
    writeOffAll: (customerId: string, reason: string, id: string, { listed, ...seen }: SeenDebts = {}) =>
      book('/api/v1/write-offs', id, {
        customer_id: customerId,
        listed,
        reason: reason.trim(),
        seen,
      }),
    reverse: (paymentId: string, reason: string, id: string, seen?: SeenReversal) =>
      book(url`/api/v1/payments/${paymentId}/reverse`, id, { id, reason: reason.trim(), seen, ...here() }),
  };
}
