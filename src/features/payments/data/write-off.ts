import type { CaseBalance } from './case-balance.ts';

/** Whether a debt can be written off: only once no more work is done on the repair. */
export function canWriteOff({
  balance,
  isClosed,
  status,
}: Pick<CaseBalance, 'balance' | 'isClosed' | 'status'>): boolean {
  return balance > 0 && (isClosed || status === 'ready_for_pickup' || status === 'quote_refused');
}
