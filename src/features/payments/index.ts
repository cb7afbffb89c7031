// What other features may use of this one.

export { CashRegisterClosed, openCashSessionId } from './data/open-cash-session.ts';
export { CaseNotFound, type CasePayment, recordCasePayment } from './data/record-case-payment.ts';
