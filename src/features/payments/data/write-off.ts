import type { CaseBalance, CustomerMoney } from './case-balance.ts';

/** Whether a debt can be written off: only once no more work is done on the repair. */
export function canWriteOff({
  balance,
  isClosed,
  status,
}: Pick<CaseBalance, 'balance' | 'isClosed' | 'status'>): boolean {
  return balance > 0 && (isClosed || status === 'ready_for_pickup' || status === 'quote_refused');
}

/** The debts that are written off together for a customer: finished repairs, and what they bought on credit. */
export function debtsToWriteOff({
  openCases,
  unpaidSales,
}: Pick<CustomerMoney, 'openCases' | 'unpaidSales'>) {
  return [
    ...openCases.filter(canWriteOff).map(({ caseId, branchId, balance }) => ({
      id: caseId,
      caseId,
      saleId: null,
      branchId,
      owed: balance,
    })),
    ...unpaidSales.map(({ saleId, branchId, owed }) => ({
      id: saleId,
      caseId: null,
      saleId,
      branchId,
      owed,
    })),
  ];
}
