import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, type Portion, readPortion } from '#core/db/portion.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { users } from '#core/db/tables/users.ts';
import { family } from '#core/providers/index.ts';
import { branchNameOf } from '#core/shop/branch-names.ts';
import { queryOfWorkplace, shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { readCashSessionTotals } from './cash-session-totals.ts';
import { ofRegister } from './open-cash-session.ts';

const fields = {
  ...pick(cashSessions, 'id', 'tenantId', 'branchId', 'deviceId', 'number', 'status', 'openedAt'),
  ...pick(cashSessions, 'openingFloat', 'closedAt', 'countedCash', 'difference', 'denominations', 'note'),
};

const shape = {
  ...fields,
  openedByName: nullable(string()),
  closedByName: nullable(string()),
  /** Null in a shop with a single branch. */
  branchName: nullable(string()),
};

/** A session as the screens show it. Its number comes from the server and is empty until then. */
export type CashSession = Shaped<typeof shape>;

/**
 * The open sessions of this device's register, latest first. Cash goes into the first one. There is more than one only
 * if several devices have opened the register without a connection.
 */
export const openCashSessionsProvider = queryOfWorkplace('openCashSessions', [], (read, place) =>
  listSessions(read, sql`${ofRegister(place)} AND status = 'open' ORDER BY opened_at DESC`),
);

/** The closed sessions of the same register, latest first. */
export const pastCashSessionsProvider = family((limit: number) =>
  queryOfWorkplace<Portion<CashSession>>('pastCashSessions', nothing, (read, place) => {
    const all = sql`SELECT id FROM ${cashSessions} WHERE ${ofRegister(place)} AND status = 'closed'`;
    const by = sql`closed_at DESC`;
    return readPortion(read, { all, by, limit }, (first) =>
      listSessions(read, sql`id IN (${first}) ORDER BY ${by}`),
    );
  }),
);

/** A session with its totals, which follow each payment. */
export const cashSessionProvider = shopQueryBy('cashSession', undefined, readCashSession);

async function readCashSession(read: Reader, { tenantId }: OfShop, id: string) {
  const [session] = await listSessions(read, sql`id = ${id} AND ${liveRowsOf(tenantId)}`);
  return session && { session, totals: await readCashSessionTotals(read, session) };
}

function listSessions(read: Reader, where: Sql): Promise<CashSession[]> {
  return read.all(
    sql`SELECT ${namesOf(fields, 's')}, (SELECT name FROM ${users} u WHERE u.id = s.opened_by) AS opened_by_name,
          (SELECT name FROM ${users} u WHERE u.id = s.closed_by) AS closed_by_name,
          ${branchNameOf(sql`s.branch_id`)} AS branch_name
        FROM ${cashSessions} s WHERE ${where}`,
    shape,
  );
}
