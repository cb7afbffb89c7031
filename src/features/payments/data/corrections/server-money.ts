import { url } from '#core/api/url.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { service } from '#core/providers/index.ts';
import { type ServerAction, serverActionProvider } from '#core/sync/server-action.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import type { RecordedPayment } from '../recorded-payment.ts';
import { BookedAfterAll } from './booked-after-all.ts';
import { readBookedMoney, storeBookedMoney } from './store-booked-money.ts';

/** What a customer pays at once for several repairs. */
export interface CustomerPayment {
  readonly customerId: string;
  readonly amount: number;
  readonly method: PaymentMethod;
  /** The one repair that it is for; otherwise the oldest are paid first. */
  readonly share?: { readonly caseId: string; readonly amount: number } | undefined;
  readonly reference: string;
  readonly note: string;
}

export interface Refund {
  readonly customerId: string;
  /** Without one, it is the customer's credit that goes back. */
  readonly caseId: string | null;
  readonly amount: number;
  readonly method: PaymentMethod;
  readonly reason: string;
  readonly reference: string;
}

/** How much money it was about when somebody agreed to that. */
interface SeenAmount {
  readonly amount: number;
}

interface SeenReversal extends SeenAmount {
  /** What its customer owes again by that. */
  readonly owed?: number;
}

/**
 * Money that only the server moves. The `id` is made once for a form that stays as it is: however often it is sent, as
 * after a lost answer, the money is moved once.
 */
export type ServerMoney = ReturnType<typeof createServerMoney>;

interface Context {
  readonly server: ServerAction;
  /** Where the member works: the money lies in the drawer there. */
  readonly branchId: () => string | undefined;
  readonly database: Reader;
  /** Brings what the server has done since. */
  readonly sync: () => unknown;
}

export const serverMoneyProvider = service('serverMoney', (ref) =>
  createServerMoney({
    server: ref.watch(serverActionProvider),
    branchId: () => ref.read(syncSessionProvider)?.branchId,
    database: ref.watch(appDatabaseProvider),
    sync: () => ref.read(syncEngineProvider).requestSync(),
  }),
);

export function createServerMoney({ server, branchId, database, sync }: Context) {
  /** Whoever got no answer may enter the same money again, in another way: first they learn what became of it. */
  async function findLost(path: string, id: string, request: JsonObject): Promise<void> {
    const lost = server
      .unanswered(path)
      .filter((sent) => sent.id !== id && isForSame(objectOf(sent.body), request));
    if (lost.length === 0) return;
    await sync();
    const booked = await database.first(
      sql`SELECT id, number FROM ${payments} WHERE id IN ${lost.map((sent) => sent.id)}`,
      pick(payments, 'id', 'number'),
    );
    if (!booked) return;
    server.settle(booked.id);
    throw new BookedAfterAll(booked.number);
  }

  async function book(path: string, id: string, body: JsonObject): Promise<RecordedPayment[]> {
    await findLost(path, id, body);
    const answer = await server.act({ id, path, body, store: storeBookedMoney });
    return readBookedMoney(answer).payments.map((payment) => ({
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
    refund: ({ customerId, caseId, amount, method, reason, reference }: Refund, id: string) =>
      book('/api/v1/refunds', id, {
        id,
        amount,
        method,
        reason: reason.trim(),
        reference: trimToNull(reference),
        customer_id: customerId,
        case_id: caseId,
        ...here(),
      }),
    writeOff: (caseId: string, amount: number, reason: string, id: string) =>
      book('/api/v1/write-offs', id, { id, case_id: caseId, amount, reason: reason.trim() }),
    writeOffAll: (customerId: string, reason: string, id: string, seen?: SeenAmount) =>
      book('/api/v1/write-offs', id, { customer_id: customerId, reason: reason.trim(), seen }),
    reverse: (paymentId: string, reason: string, id: string, seen?: SeenReversal) =>
      book(url`/api/v1/payments/${paymentId}/reverse`, id, { id, reason: reason.trim(), seen }),
  };
}

function isForSame(one: JsonObject, other: JsonObject): boolean {
  return one.customer_id === other.customer_id && one.case_id === other.case_id;
}
