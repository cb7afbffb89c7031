import { isClosedStatus } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { boolean, money, uuid } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { givenUpSince } from '#core/money/given-up.ts';
import { requireAsSeen } from '#core/seen/changed-meanwhile.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { cashSessionForNow, placeOf } from '#features/cash-register/data/index.ts';
import { type MoneyBack, moneyBackOf, readHeldForRepair, takenFrom } from './money-back.ts';

const shape = {
  paymentId: uuid(),
  ...pick(payments, 'type', 'method'),
  amount: money(),
  /** Written off in the present visit, so a payment can still undo it. */
  isOpenLoss: boolean(),
};

type Repair = Pick<Row<typeof cases>, 'id' | 'status'>;

/** The amounts of a repair's price that were written off, and that the customer can still pay after all. */
export async function readLosses(read: Reader, { id, status }: Repair) {
  const isPayable = isClosedStatus(status) ? isLoss : ({ isOpenLoss }: CaseShare) => isOpenLoss;
  return (await readCaseShares(read, id)).filter(isPayable);
}

/** The write-offs that a payment undoes, whose debt is paid after all. */
export async function readPaidLosses(read: Reader, repair: Repair, paid: number) {
  return takenFrom(await readLosses(read, repair), paid);
}

type CaseShare = Awaited<ReturnType<typeof readCaseShares>>[number];

const isLoss = ({ type }: Pick<CaseShare, 'type'>) => type === 'write_off';

/**
 * What a repair has used of each payment, in the order in which a surplus is taken out again: write-offs of this visit first, since
 * nobody paid them, then the latest payments.
 */
function readCaseShares(read: Reader, caseId: string) {
  return read.all(
    sql`SELECT p.id AS payment_id, p.type, p.method, sum(a.amount) AS amount,
          p.type = 'write_off' AND p.received_at >= ${givenUpSince} AS is_open_loss
        FROM ${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id JOIN ${cases} c ON c.id = a.case_id
        WHERE a.case_id = ${caseId} AND ${notDeleted('a')} GROUP BY p.id HAVING sum(a.amount) > 0
        ORDER BY is_open_loss DESC, p.type = 'write_off', p.is_reversed, p.received_at DESC, p.id DESC`,
    shape,
  );
}

export const caseSharesProvider = queryOfCase('caseShares', [], (read, _, caseId) =>
  readCaseShares(read, caseId),
);

/** How much credit the customer gets from a surplus. What the shop had written off was never paid, so it becomes none. */
export function creditFrom(shares: readonly Pick<CaseShare, 'type' | 'amount'>[], surplus: number): number {
  const paid = takenFrom(shares, surplus).filter((share) => !isLoss(share));
  return sumOf(paid, ({ amount }) => amount);
}

/**
 * The amounts, by payment, that a repair has beyond its cost. What was written off is paid by then. The rest becomes the customer's
 * credit, but only once the repair is closed: until then, it may still cost more.
 */
export async function readSurplus(
  read: Reader,
  { balance, ...repair }: Repair & Pick<Row<typeof cases>, 'balance'>,
) {
  if (balance >= 0) return [];
  const isOver = isClosedStatus(repair.status);
  return takenFrom(await (isOver ? readCaseShares(read, repair.id) : readLosses(read, repair)), -balance);
}

/**
 * Turns the surplus of a repair into credit, as the server will, so that the customer can spend it at once.
 *
 *     await releaseSurplus(tx, caseId);
 */
export async function releaseSurplus(tx: SyncTransaction, caseId: string): Promise<void> {
  const repair = await readRow(tx, cases, tx.actor.tenantId, caseId);
  const surplus = repair ? await readSurplus(tx, repair) : [];
  if (!repair || surplus.length === 0) return;
  await release(tx, caseId, surplus);
  await takeOut(
    tx,
    repair,
    sumOf(surplus, ({ amount }) => amount),
  );
}

/**
 * Gives back what was paid too much for a repair, as the server will; only what was paid with credit becomes credit again. Throws
 * `CashRegisterClosed` if cash cannot be given back now, and `ChangedMeanwhile` if it is not what its author has `seen`.
 */
export async function handOutSurplus(
  tx: SyncTransaction,
  caseId: string,
  seen: MoneyBack | undefined,
): Promise<void> {
  const repair = await readRow(tx, cases, tx.actor.tenantId, caseId);
  if (!repair) return;
  const surplus = takenFrom(await readHeldForRepair(tx, tx.actor, caseId), -repair.balance);
  const back = moneyBackOf(surplus);
  if (seen) requireAsSeen(seen, back);
  if (surplus.length === 0) return;
  if (back.cash > 0 && !repair.isDemo) await cashSessionForNow(tx, placeOf(tx));
  await release(
    tx,
    caseId,
    surplus.filter(({ method }) => method === 'customer_credit'),
  );
  await takeOut(tx, repair, -repair.balance);
}

function takeOut(
  tx: SyncTransaction,
  { id, paidTotal, balance }: Row<typeof cases>,
  amount: number,
): Promise<unknown> {
  return tx.update(cases, id, { paidTotal: paidTotal - amount, balance: balance + amount });
}

interface Share {
  readonly paymentId: string;
  readonly amount: number;
}

/** Takes from payments or write-offs what a repair does not use of them any more, as the server will. */
export async function release(tx: SyncTransaction, caseId: string, shares: readonly Share[]): Promise<void> {
  for (const { paymentId, amount } of shares) {
    const share = sql`SELECT id FROM ${paymentAllocations}
      WHERE payment_id = ${paymentId} AND case_id = ${caseId} AND ${notDeleted()} ORDER BY amount DESC, id LIMIT 1`;
    await tx.run(sql`UPDATE ${paymentAllocations} SET amount = amount - ${amount} WHERE id = (${share})`);
  }
}
