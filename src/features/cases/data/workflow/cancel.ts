import type { CancelReason, PaymentHandling } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { openCashSessionId, placeOf } from '#features/cash-register/data/index.ts';
import { handOutSurplus, type MoneyBack } from '#features/payments/data/index.ts';
import { previewBill } from '../bill/preview-bill.ts';
import { changeCase } from '../change-case.ts';
import { refuseImpossible, writeStatus } from './move-case-status.ts';

interface Cancellation {
  readonly caseId: string;
  readonly reason: CancelReason;
  readonly note?: string;
  readonly paymentHandling?: PaymentHandling | undefined;
  /** What the member was told to give back. */
  readonly seen?: MoneyBack | undefined;
}

/**
 * Cancels a repair. What the customer had paid for it, such as a deposit, stays theirs as a credit, or is handed out again if
 * `paymentHandling` is `refund`.
 */
export async function cancelCase(
  tx: SyncTransaction,
  { caseId, reason, paymentHandling, seen, ...cancellation }: Cancellation,
): Promise<void> {
  const note = trimToNull(cancellation.note);
  const told = {
    reason,
    ...(note !== null && { note }),
    ...(paymentHandling && { payment_handling: paymentHandling }),
    ...(paymentHandling === 'refund' && (await tellRefund(tx, seen))),
  };
  return changeCase(tx, caseId, async (repair) => {
    refuseImpossible(repair.status, 'cancelled');
    await writeStatus(tx, repair, 'cancelled', { cancel: told });
    if (paymentHandling !== 'refund') return;
    await previewBill(tx, caseId);
    await handOutSurplus(tx, caseId, seen);
  });
}

/** What is handed out, and the drawer that this member uses: cash comes out of that. The server makes the rows. */
async function tellRefund(tx: SyncTransaction, handedOut: MoneyBack | undefined) {
  const place = placeOf(tx);
  const session = await openCashSessionId(tx, place);
  return {
    ...(place.branchId && { branch_id: place.branchId }),
    ...(session && { cash_session_id: session }),
    ...(handedOut && { money_back: handedOut }),
  };
}
