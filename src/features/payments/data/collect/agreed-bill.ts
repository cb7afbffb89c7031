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

/** What a customer can pay for a repair. Once it is closed, this includes a debt that was written off. */
export function withGivenUp(repair: CaseBalance): CaseBalance {
  const { isClosed, givenUp, paidTotal, balance } = repair;
  return isClosed ? { ...repair, paidTotal: paidTotal - givenUp, balance: balance + givenUp } : repair;
}
