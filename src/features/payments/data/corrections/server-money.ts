import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { url } from '#core/api/url.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { hasUnsentChanges } from '#core/sync/outbox.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import type { RecordedPayment } from '../recorded-payment.ts';
import { BookedAfterAll, ServerNeeded } from './server-needed.ts';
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

/**
 * Money that only the server moves. The `id` is made once for a form that stays as it is: however often it is sent, as
 * after a lost answer, the money is moved once.
 */
export type ServerMoney = ReturnType<typeof createServerMoney>;

interface Context {
  readonly api: Pick<ApiClient, 'call'>;
  readonly database: Database;
  readonly tenantId: () => string;
  /** Sends what waits on this device, and brings what an answer leaves out. */
  readonly sync: () => unknown;
  /** The server has the money, but this device could not store its answer. */
  readonly notStored: (error: unknown) => void;
}

export const serverMoneyProvider = service('serverMoney', (ref) =>
  createServerMoney({
    api: ref.watch(apiClientProvider),
    database: ref.watch(appDatabaseProvider),
    tenantId: () => ref.read(shopIdProvider) ?? '',
    sync: () => ref.read(syncEngineProvider).requestSync(),
    notStored: (error) => noteFailure(ref, error),
  }),
);

export function createServerMoney({ api, database, tenantId, sync, notStored }: Context) {
  /** Requests that the server may have carried out. What the form shows can change meanwhile, the request must not. */
  const unanswered = new Map<string, { readonly path: string; readonly body: JsonObject }>();

  /** Whoever got no answer may enter the same money again, in another way: first they learn what became of it. */
  async function findLost(path: string, id: string, request: JsonObject): Promise<void> {
    const lost = [...unanswered].filter(
      ([lostId, sent]) => lostId !== id && sent.path === path && isForSame(sent.body, request),
    );
    if (lost.length === 0) return;
    await sync();
    const booked = await database.first(
      sql`SELECT id, number FROM ${payments} WHERE id IN ${lost.map(([lostId]) => lostId)}`,
      pick(payments, 'id', 'number'),
    );
    if (!booked) return;
    unanswered.delete(booked.id);
    throw new BookedAfterAll(booked.number);
  }

  async function book(path: string, id: string, request: JsonObject): Promise<RecordedPayment[]> {
    const shopId = tenantId();
    await findLost(path, id, request);
    const body = unanswered.get(id)?.body ?? request;
    unanswered.set(id, { path, body });
    // The server gives back only what it knows was paid, and that may have been a moment ago.
    if (await hasUnsentChanges(database)) await sync();
    let answer: unknown;
    try {
      answer = await api.call({ method: 'POST', path, body, headers: { 'idempotency-key': id } });
    } catch (error) {
      if (isRefusal(error)) unanswered.delete(id);
      throw isOutOfReach(error) ? new ServerNeeded() : error;
    }
    unanswered.delete(id);
    const booked = readBookedMoney(answer);
    try {
      await storeBookedMoney(database, shopId, booked);
    } catch (error) {
      notStored(error);
    }
    void sync();
    return booked.payments.map((payment) => ({
      id: String(payment.id),
      number: String(payment.number ?? ''),
    }));
  }

  return {
    takeFromCustomer: ({ customerId, share, ...payment }: CustomerPayment, id: string) =>
      book(url`/api/v1/customers/${customerId}/payments`, id, {
        id,
        ...payment,
        allocation: share ? 'manual' : 'oldest_first',
        ...(share && { allocations: [{ case_id: share.caseId, amount: share.amount }] }),
        reference: trimToNull(payment.reference),
        note: trimToNull(payment.note),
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
      }),
    writeOff: (caseId: string, amount: number, reason: string, id: string) =>
      book('/api/v1/write-offs', id, { id, case_id: caseId, amount, reason: reason.trim() }),
    writeOffAll: (customerId: string, reason: string, id: string) =>
      book('/api/v1/write-offs', id, { customer_id: customerId, reason: reason.trim() }),
    reverse: (paymentId: string, reason: string, id: string) =>
      book(url`/api/v1/payments/${paymentId}/reverse`, id, { id, reason: reason.trim() }),
  };
}

function isForSame(one: JsonObject, other: JsonObject): boolean {
  return one.customer_id === other.customer_id && one.case_id === other.case_id;
}

/** Whether the server has certainly not done it. */
function isRefusal(error: unknown): boolean {
  if (!(error instanceof ApiError) || error.code === 'idempotency_in_progress') return false;
  return error.status !== undefined && error.status < 500;
}
