import { trimToNull } from '#core/data/trim-to-null.ts';
import { timestamp } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { requireAsSeen } from '#core/seen/changed-meanwhile.ts';
import { readTenantSettings, setting } from '#core/shop/tenant-settings.ts';
import type { SyncTransaction, Values } from '#core/sync/sync-writer.ts';
import { readCashSessionTotals } from './cash-session-totals.ts';
import { takeLateCash } from './late-cash.ts';
import { type CashCount, storedCount } from './notes-and-coins.ts';
import { openCashSessionId, placeOf, registerDevice } from './open-cash-session.ts';
import { alreadyClosed, alreadyOpen, explainDifference } from './texts.ts';

/** Up to which difference, in centimes, the drawer can be closed without an explanation. */
export const toleratedDifference = setting('cash.difference_note_threshold', 0);

export class CashSessionAlreadyOpen extends ExplainedError {
  override name = 'CashSessionAlreadyOpen';

  constructor() {
    super('CashSessionAlreadyOpen', alreadyOpen);
  }
}

/** The session was closed on another device meanwhile. */
export class CashSessionNotOpen extends ExplainedError {
  override name = 'CashSessionNotOpen';

  constructor() {
    super('CashSessionNotOpen', alreadyClosed);
  }
}

export class DifferenceUnexplained extends ExplainedError {
  override name = 'DifferenceUnexplained';

  constructor() {
    super('DifferenceUnexplained', explainDifference);
  }
}

interface Opening {
  /** The cash in the drawer before the first payment, in centimes. */
  readonly openingFloat: number;
  readonly currency: string;
  readonly note?: string;
}

/** Opens a cash session where the member works. Returns its id. */
export async function openRegister(
  tx: SyncTransaction,
  { openingFloat, currency, note }: Opening,
): Promise<string> {
  const place = placeOf(tx);
  if ((await openCashSessionId(tx, place)) !== null) throw new CashSessionAlreadyOpen();
  const sessionId = await tx.create(cashSessions, {
    number: '',
    openedBy: tx.actor.userId,
    openedAt: tx.now,
    currency,
    openingFloat,
    deviceId: await registerDevice(tx, place),
    note: trimToNull(note),
  });
  await takeLateCash(tx, place, sessionId);
  return sessionId;
}

interface Closing {
  readonly sessionId: string;
  readonly countedCash: number;
  readonly count?: CashCount;
  /** Why the counted cash differs from the expected amount. */
  readonly note?: string;
  /** The cash that was expected when somebody compared it with the count. A colleague may have taken more since. */
  readonly seen?: { readonly expected_cash: number };
}

/**
 * Closes a session with the counted cash. The server calculates its totals again, including payments that arrive
 * later.
 */
export async function closeRegister(
  tx: SyncTransaction,
  { sessionId, countedCash, count = {}, note, seen }: Closing,
): Promise<void> {
  const { tenantId, userId } = tx.actor;
  const session = await readRow(tx, cashSessions, tenantId, sessionId);
  if (session?.status !== 'open') throw new CashSessionNotOpen();
  const closedAt = Math.max(tx.now, await readLastCash(tx, sessionId));
  const totals = await readCashSessionTotals(tx, session, closedAt);
  if (seen) requireAsSeen(seen, { expected_cash: totals.expectedCash });
  const difference = countedCash - totals.expectedCash;
  const explanation = trimToNull(note);
  const tolerated = toleratedDifference.of(await readTenantSettings(tx, tenantId));
  if (Math.abs(difference) > tolerated && explanation === null) throw new DifferenceUnexplained();
  const closing: Values<typeof cashSessions> = {
    status: 'closed',
    closedBy: userId,
    closedAt,
    countedCash,
    difference,
    denominations: storedCount(count),
    ...(explanation !== null && { note: explanation }),
    cashInTotal: totals.cashIn,
    cashOutTotal: totals.cashOut,
    expectedCash: totals.expectedCash,
    totalsByMethod: JSON.stringify(totals.totalsByMethod),
    stampDutyTotal: totals.stampDutyTotal,
  };
  await tx.update(cashSessions, sessionId, closing, { meta: { action: 'close' } });
}

/**
 * The time of the last cash in a session. What was counted with the others stays in that count, also if the clock of its device was
 * a few seconds ahead.
 */
async function readLastCash(read: Reader, sessionId: string): Promise<number> {
  const ofSession = sql`cash_session_id = ${sessionId} AND ${notDeleted()}`;
  const last = await read.first(
    sql`SELECT max(
          coalesce((SELECT max(received_at) FROM ${payments} WHERE ${ofSession}), 0),
          coalesce((SELECT max(spent_at) FROM ${expenses} WHERE ${ofSession}), 0)) AS at`,
    { at: timestamp() },
  );
  return last!.at;
}
