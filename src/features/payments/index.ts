// What other features may use of this one.

export { caseBalanceProvider } from './data/case-balance.ts';
export { casePaymentsProvider, type PaymentListItem } from './data/list-payments.ts';
export { manualPaymentMethods, paymentSettingsProvider } from './data/payment-settings.ts';
export { recordCasePayment } from './data/record-case-payment.ts';
export {
  readSaleLines,
  readSaleTenders,
  type SaleLineSummary,
  type SaleTender,
} from './data/sale-tenders.ts';
export { wasPaid } from './data/was-paid.ts';
export { CasePaymentsSection } from './parts/case-payments-section.tsx';
export { CustomerPaymentsPanel } from './parts/customer-payments-panel.tsx';
export { MethodAmountField } from './parts/method-amount-field.tsx';
export { PaymentMethodField } from './parts/payment-method-field.tsx';
export { PaymentRow } from './parts/payment-row.tsx';
export { paymentsPath } from './paths.ts';
export { collectOnCase } from './screens/collect/collect-on-case.tsx';
export { takeCustomerPayment } from './screens/customer-payment/take-customer-payment.tsx';
export { openPayment } from './screens/payment-detail/open-payment.tsx';
export { showPayments } from './screens/payments/show-payments.ts';
