import type { ExpenseCategory, PaymentMethod } from '#core/codes/payments.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import type { Row } from '#core/db/table.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import type { SealedReceipt } from '#core/files/records/expense-receipts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { Zone } from '#core/time/zone.ts';
import { cashSessionForNow, openCashSessionId } from '../sessions/open-cash-session.ts';
import { placeOf } from '../sessions/run-register.ts';
import { type ExpenseLock, editLock, voidLock } from './expense-locks.ts';
import { type Expense, readExpense } from './list-expenses.ts';
import { lockTexts, openBeforeSpending } from './texts.ts';

export interface ExpenseValues {
  readonly category: ExpenseCategory;
  /** In centimes. */
  readonly amount: number;
  readonly method: PaymentMethod;
  /** What it was for. */
  readonly note: string;
}

interface NewExpense extends ExpenseValues {
  readonly id: string;
  readonly currency: string;
  readonly receipt?: SealedReceipt | undefined;
}

/** Somebody else changed the expense, or closed its session, since it was opened. */
export class ExpenseLocked extends ExplainedError {
  override name = 'ExpenseLocked';

  constructor(lock: ExpenseLock) {
    super(`ExpenseLocked: ${lock}`, lockTexts[lock]);
  }
}

/** Writes down money that was spent. Cash comes out of the open drawer: `CashRegisterClosed` where the shop needs one. */
export async function recordExpense(
  tx: SyncTransaction,
  { id, receipt, note, ...expense }: NewExpense,
): Promise<void> {
  const isCash = expense.method === 'cash';
  const cashSessionId = isCash ? await cashSessionForNow(tx, placeOf(tx), openBeforeSpending) : null;
  const paid = { ...expense, cashSessionId, spentAt: tx.now, userId: tx.actor.userId, note: note.trim() };
  await tx.create(expenses, { ...paid, receiptAttachmentId: receipt?.id ?? null }, { id });
  await receipt?.attach(tx, id);
}

/**
 * Puts an expense right, also while the register is closed: the money was spent already. What becomes cash belongs to the
 * session that is open where it was spent, what no longer is to none.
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
    const place = { ...placeOf(tx), branchId: expense.branchId };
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
  /** Whoever takes out a wrong amount does not mean the one that a colleague has put in its place. */
  readonly seen?: Pick<Row<typeof expenses>, 'amount'>;
}

/** Takes an expense out of the books. It stays in the list, with the reason. */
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
