import type { ExpenseCategory, PaymentMethod } from '#core/codes/payments.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import type { Row } from '#core/db/table.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import type { SealedReceipt } from '#core/files/records/expense-receipts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { Zone } from '#core/time/zone.ts';
import { openCashSessionId, placeOf, whereBooked } from '../sessions/open-cash-session.ts';
import { type ExpenseLock, editLock, voidLock } from './expense-locks.ts';
import { type Expense, readExpense } from './list-expenses.ts';
import { lockTexts, openBeforeSpending } from './texts.ts';

export interface ExpenseValues {
  readonly category: ExpenseCategory;
  /** In centimes. */
  readonly amount: number;
  readonly method: PaymentMethod;
  /** What the money was spent on. */
  readonly note: string;
}

interface NewExpense extends ExpenseValues {
  readonly id: string;
  readonly currency: string;
  readonly receipt?: SealedReceipt | undefined;
}

/** The expense can no longer be changed, for instance because its session was closed meanwhile. */
export class ExpenseLocked extends ExplainedError {
  override name = 'ExpenseLocked';

  constructor(lock: ExpenseLock) {
    super(`ExpenseLocked: ${lock}`, lockTexts[lock]);
  }
}

/**
 * Records an expense. Cash comes out of the open drawer. Throws `CashRegisterClosed` if the shop requires an open
 * session and there is none.
 */
export async function recordExpense(
  tx: SyncTransaction,
  { id, receipt, note, ...expense }: NewExpense,
): Promise<void> {
  const { method } = expense;
  const booked = await whereBooked(tx, placeOf(tx), { method, refusal: openBeforeSpending });
  const paid = { ...expense, ...booked, spentAt: tx.now, userId: tx.actor.userId, note: note.trim() };
  await tx.create(expenses, { ...paid, receiptAttachmentId: receipt?.id ?? null }, { id });
  await receipt?.attach(tx, id);
}

/**
 * Corrects an expense. This works without an open session, as the money is spent already. If the method changes to
 * cash, the expense joins the session that is open where it was spent; if it changes from cash, it leaves its session.
 */
export async function changeExpense(
  tx: SyncTransaction,
  id: string,
  { note, ...changes }: Partial<ExpenseValues>,
  zone: Zone,
): Promise<void> {
  const expense = await requireExpense(tx, id);
  const lock = editLock(expense, tx.now, zone);
  if (lock) throw new ExpenseLocked(lock);
  const { method = expense.method } = changes;
  let { cashSessionId } = expense;
  if (method !== expense.method) {
    const { branchId, originDeviceId } = expense;
    const place = { ...placeOf(tx), branchId, ...(originDeviceId && { deviceId: originDeviceId }) };
    cashSessionId = method === 'cash' ? (cashSessionId ?? (await openCashSessionId(tx, place))) : null;
  }
  await tx.update(expenses, id, {
    ...changes,
    ...(note !== undefined && { note: note.trim() }),
    ...(cashSessionId !== expense.cashSessionId && { cashSessionId }),
  });
}

interface Voiding {
  readonly id: string;
  readonly reason: string;
  /**
   * The amount on the screen. If a colleague has corrected it meanwhile, the expense is not voided without asking.
   */
  readonly seen?: Pick<Row<typeof expenses>, 'amount'>;
}

/** Voids an expense. It stays in the list with the reason. */
export async function voidExpense(tx: SyncTransaction, { id, reason, seen }: Voiding): Promise<void> {
  const lock = voidLock(await requireExpense(tx, id));
  if (lock) throw new ExpenseLocked(lock);
  await tx.delete(expenses, id, {
    meta: { void: { reason } },
    rowChanges: { voidedAt: tx.now, voidReason: reason },
    seen,
  });
}

async function requireExpense(tx: SyncTransaction, id: string): Promise<Expense> {
  const expense = await readExpense(tx, tx.actor, id);
  if (!expense) throw new RowMissing(expenses, id);
  return expense;
}
