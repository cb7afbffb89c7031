import type { PaymentMethod } from '#core/codes/payments.ts';
import { uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import type { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { readTenantSettings, setting } from '#core/shop/tenant-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';

/** Whether cash can only be taken while a session is open. */
export const needsOpenSession = setting('cash.require_open_session', false);
const hasSessionPerDevice = setting('cash.session_scope', (scope) => scope === 'device');

export const openRegisterFirst = text(
  "Ouvrez la caisse avant d'enregistrer un encaissement ou une dépense en espèces.",
  'Open the cash register before recording a cash payment or expense.',
  'افتح الصندوق قبل تسجيل دفعة أو مصروف نقدي.',
);

/** No session is open, and this shop takes no cash without one. */
export class CashRegisterClosed extends ExplainedError {
  override name = 'CashRegisterClosed';

  constructor(words = openRegisterFirst) {
    super('CashRegisterClosed', words);
  }
}

/** Where a member works, and with that the register that they use. */
export interface CashPlace {
  readonly tenantId: string;
  readonly branchId: string | null;
  readonly deviceId: string;
}

export function placeOf({ actor, deviceId }: Pick<SyncTransaction, 'actor' | 'deviceId'>): CashPlace {
  return { tenantId: actor.tenantId, branchId: actor.branchId ?? null, deviceId };
}

interface Movement {
  readonly method: PaymentMethod | null;
  /** The payment that is taken back, if one is. */
  readonly reverses?: Pick<Row<typeof payments>, 'branchId' | 'cashSessionId' | 'receivedAt'>;
  /** What is said if no cash can change hands now. */
  readonly refusal?: Text;
}

/**
 * Where money is booked that a member takes or hands out now: in the branch where they work, and cash in its open drawer. It
 * does not matter which branch the repair, the sale or the device belongs to. Only what was never in a drawer, such as a cheque,
 * is taken back from the report that it stands in.
 *
 *     await tx.create(payments, { ...payment, ...(await whereBooked(tx, placeOf(tx), { method })) });
 */
export async function whereBooked(
  read: Reader,
  place: CashPlace,
  { method, reverses, refusal }: Movement,
): Promise<{ readonly branchId: string | null; readonly cashSessionId: string | null }> {
  if (method === 'cash') {
    const open = await cashSessionForNow(read, place, refusal);
    return {
      branchId: place.branchId,
      cashSessionId: open ?? (await sessionOfLateCash(read, place, reverses)),
    };
  }
  return { branchId: reverses?.branchId ?? place.branchId, cashSessionId: null };
}

/**
 * The counted session that a payment names because it came in after the count. Given back before the next opening, it must not be
 * expected there.
 */
async function sessionOfLateCash(
  read: Reader,
  place: CashPlace,
  payment: Movement['reverses'],
): Promise<string | null> {
  if (!payment) return null;
  const { cashSessionId, receivedAt } = payment;
  const counted = await read.first(
    sql`SELECT id FROM ${cashSessions} WHERE ${ofRegister(place)} AND id = ${cashSessionId} AND closed_at < ${receivedAt}`,
    { id: uuid() },
  );
  return counted?.id ?? null;
}

/**
 * The session for cash that changes hands now. Null if none is open and the shop does not require one; if it does,
 * this throws `CashRegisterClosed`.
 */
export async function cashSessionForNow(
  read: Reader,
  place: CashPlace,
  refusal?: Text,
): Promise<string | null> {
  const open = await openCashSessionId(read, place);
  if (open !== null) return open;
  if (needsOpenSession.of(await readTenantSettings(read, place.tenantId))) {
    throw new CashRegisterClosed(refusal);
  }
  return null;
}

/** The open session of a register, or null. */
export async function openCashSessionId(read: Reader, place: CashPlace): Promise<string | null> {
  const session = await read.first(
    sql`SELECT id FROM ${cashSessions} WHERE ${ofRegister(place)} AND status = 'open'
        ORDER BY opened_at DESC LIMIT 1`,
    { id: uuid() },
  );
  return session?.id ?? null;
}

/** The session that was open at a given time, even if it was closed since. */
export async function cashSessionAt(read: Reader, place: CashPlace, at: number): Promise<string | null> {
  const session = await read.first(
    sql`SELECT id FROM ${cashSessions} WHERE ${ofRegister(place)}
          AND opened_at <= ${at} AND coalesce(closed_at, ${at}) >= ${at}
        ORDER BY opened_at DESC LIMIT 1`,
    { id: uuid() },
  );
  return session?.id ?? null;
}

/** The first session that was opened after a given time. It takes the cash that came in after the last count. */
export async function cashSessionAfter(read: Reader, place: CashPlace, at: number): Promise<string | null> {
  const session = await read.first(
    sql`SELECT id FROM ${cashSessions} WHERE ${ofRegister(place)} AND opened_at > ${at} ORDER BY opened_at LIMIT 1`,
    { id: uuid() },
  );
  return session?.id ?? null;
}

/**
 * The session whose report includes a payment. For cash it is that of the drawer, for cards and transfers the one that
 * was open at the time. A debt that was written off is in none: it moved no money.
 */
export async function sessionOfPayment(
  read: Reader,
  payment: Pick<
    Row<typeof payments>,
    'tenantId' | 'branchId' | 'originDeviceId' | 'cashSessionId' | 'method' | 'type' | 'receivedAt'
  >,
): Promise<string | null> {
  const { tenantId, branchId, originDeviceId, cashSessionId, method, type, receivedAt } = payment;
  const isMoney = type !== 'write_off' && method !== 'customer_credit';
  if (cashSessionId !== null || method === 'cash' || !isMoney) return cashSessionId;
  return cashSessionAt(read, { tenantId, branchId, deviceId: originDeviceId ?? '' }, receivedAt);
}

/**
 * A condition on cash sessions: they belong to the register at this place, be it that of the branch or of the device. What was
 * opened before the shop changed from one to the other still has to be counted.
 */
export function ofRegister({ tenantId, branchId, deviceId }: CashPlace): Sql {
  return sql`${liveRowsOf(tenantId)} AND branch_id IS ${branchId} AND (device_id IS NULL OR device_id = ${deviceId})`;
}

/** The device that owns a register that is opened now. Null if the branch shares one. */
export async function registerDevice(
  read: Reader,
  { tenantId, deviceId }: CashPlace,
): Promise<string | null> {
  return hasSessionPerDevice.of(await readTenantSettings(read, tenantId)) ? deviceId : null;
}
