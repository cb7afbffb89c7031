import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';
import { readBookedTotals } from '#features/cash-register/data/index.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { documentNumber } from '../document-numbers.ts';
import { type Rule, through } from '../settle.ts';
import { putInDrawer } from './put-in-drawer.ts';

/** Numbers a new session of the cash register. A session can only be closed once, and its count is final. */
export const cashSessionStep: Step = async (shop, operation, _, before) => {
  const { op, entity_id: id, changes } = operation;
  const session = (await shop.read(cashSessions, id))!;
  if (op === 'create') {
    const last = await shop.tx.first(
      sql`SELECT max(number_seq) AS number_seq FROM ${cashSessions} WHERE tenant_id = ${shop.tenantId}`,
      pick(cashSessions, 'numberSeq'),
    );
    const numberSeq = (last?.numberSeq ?? 0) + 1;
    const number = documentNumber('Z', numberSeq);
    await shop.update(cashSessions, id, { number, numberSeq });
    const { openedAt, branchId } = session;
    const isUnassigned = sql`m.cash_session_id IS NULL AND m.created_at >= ${openedAt}`;
    await putInDrawer(shop, sql`${isUnassigned} OR s.branch_id IS ${branchId}`);
  }
  const isClosed = (before as Row<typeof cashSessions> | undefined)?.status === 'closed';
  if (isClosed && Object.keys(changes).length > 0) throw new Conflict('cash_session_closed');
  if ('closed_at' in changes && session.closedAt !== null) {
    // If the device's clock was set in the meantime, the session would otherwise end before it began, or go on after the count.
    const closedAt = Math.max(session.openedAt, Math.min(session.closedAt, shop.now + WRONG_CLOCK_MS));
    await shop.updateIfChanged(cashSessions, session, { closedAt });
    await putInDrawer(shop, sql`m.cash_session_id = ${id}`);
  }
};

/**
 * The totals of closed sessions, updated when a payment arrives late. Devices calculate those of open sessions
 * themselves.
 */
export const cashSessionTotals: Rule = {
  follows: [
    // The session itself, and those that were open at the same time.
    {
      table: cashSessions,
      concerned: (ids) =>
        sql`SELECT DISTINCT session.id FROM ${cashSessions} session JOIN ${cashSessions} changed
              ON changed.tenant_id = session.tenant_id
              AND changed.opened_at <= coalesce(session.closed_at, changed.opened_at)
              AND session.opened_at <= coalesce(changed.closed_at, session.opened_at)
            WHERE changed.id IN ${ids}`,
    },
    through(payments, 'cashSessionId'),
    through(expenses, 'cashSessionId'),
    // Payments by card or transfer have no drawer, so they count by their time.
    {
      table: payments,
      concerned: (ids) =>
        sql`SELECT DISTINCT session.id FROM ${cashSessions} session JOIN ${payments} payment
              ON payment.tenant_id = session.tenant_id
              AND payment.received_at BETWEEN session.opened_at AND session.closed_at
            WHERE payment.id IN ${ids}`,
    },
  ],
  async bringUpToDate(shop, ids) {
    for (const session of await shop.find(cashSessions, sql`id IN ${ids} AND status = 'closed'`)) {
      const totals = await readBookedTotals(shop.tx, session);
      await shop.updateIfChanged(cashSessions, session, {
        cashInTotal: totals.cashIn,
        cashOutTotal: totals.cashOut,
        expectedCash: totals.expectedCash,
        difference: session.countedCash === null ? null : session.countedCash - totals.expectedCash,
        totalsByMethod: JSON.stringify(totals.totalsByMethod),
        stampDutyTotal: totals.stampDutyTotal,
      });
    }
  },
};
