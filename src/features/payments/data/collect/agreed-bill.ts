import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { CaseBalance } from '../case-balance.ts';

/** A total that is not stored yet, such as one with a typed diagnosis fee. It is stored along with the payment. */
export interface AgreedBill {
  readonly total: number;
  store(tx: SyncTransaction): Promise<void>;
}

/** What is open on a repair with this total in place of the stored one. */
export function billedAt(repair: CaseBalance, agreed: AgreedBill | undefined): CaseBalance {
  if (!agreed) return repair;
  return { ...repair, billedTotal: agreed.total, balance: agreed.total - repair.paidTotal };
}

/**
 * What a customer would usually pay now: what is left, or else a debt that was written off. Nobody asks for that, but they may pay
 * it after all.
 */
export function usuallyPaid({ stillPayable, balance }: CaseBalance): number {
  return balance > 0 || stillPayable === 0 ? balance : stillPayable;
}

/** The sums of a repair once another amount is paid. What exceeds the rest goes to a debt that was written off. */
export function sumsAfter({ stillPayable, givenUp, paidTotal, balance }: CaseBalance, amount: number) {
  const paidAfterAll = Math.min(stillPayable, Math.max(0, amount - Math.max(0, balance)));
  return {
    paid: paidTotal - givenUp + amount,
    givenUp: givenUp - paidAfterAll,
    balance: balance - amount + paidAfterAll,
  };
}
