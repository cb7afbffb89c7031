// For the data and screens of other features, and for the server. No screen loads with it.

export { caseBalanceProvider } from './case-balance.ts';
export { customerCreditProvider } from './customer-credit.ts';
export { caseDeletedPaymentsProvider, type DeletedPayment } from './deleted-payments.ts';
export { followCustomerMoney } from './follow-customer-money.ts';
export { casePaymentsProvider, type PaymentListItem } from './list-payments.ts';
export { paymentSettingsProvider } from './payment-settings.ts';
export { recordCasePayment } from './record-case-payment.ts';
export { readSaleLines, readSaleTenders, type SaleLineSummary, type SaleTender } from './sale-tenders.ts';
export { caseSharesProvider, creditFrom, handOutSurplus, releaseSurplus } from './surplus.ts';

// Also used by the server.

export {
  type CaseBalance,
  type CustomerMoney,
  owedBy,
  readCaseBalance,
  readCustomerMoney,
} from './case-balance.ts';
export { accountFigures, readCustomerAccounts } from './customer-account.ts';
export { creditLeft, readCustomerCredit, readCustomerCredits } from './customer-credit.ts';
export { isUntouched } from './delete-payment.ts';
export { deletedPaymentsOf } from './deleted-payments.ts';
export { type CaseShare, readHeldPayment } from './held-payment.ts';
export {
  type HeldMoney,
  heldForRepairProvider,
  type MoneyBack,
  moneyBackOf,
  readHeldForRepair,
  takenFrom,
} from './money-back.ts';
export { listOwnCredit } from './own-credit.ts';
export { manualPaymentMethods, paymentSettingsOf } from './payment-settings.ts';
export { readRefundable } from './refundable.ts';
export { isOfWalkIn, reversalSeen, takenBack, unallocatedAmount } from './reversal.ts';
export { stampDutyFor } from './stamp-duty.ts';
export { readPaidLosses, readSurplus } from './surplus.ts';
export { withPayments } from './with-payments.ts';
export { canWriteOff, debtsToWriteOff } from './write-off.ts';
