// What other features may use of this one.

export { CasePaymentsSection } from './components/case-payments-section.tsx';
export { CustomerPaymentsPanel } from './components/customer-payments-panel.tsx';
export { MethodAmountField } from './components/method-amount-field.tsx';
export { paymentMethodIcons } from './components/payment-icons.ts';
export { PaymentMethodField } from './components/payment-method-field.tsx';
export { PaymentMethodFilter } from './components/payment-method-filter.tsx';
export { PaymentRow } from './components/payment-row.tsx';
export { caseBalanceProvider } from './data/case-balance.ts';
export { followCustomerMoney } from './data/follow-customer-money.ts';
export { casePaymentsProvider, type PaymentListItem } from './data/list-payments.ts';
export { manualPaymentMethods, paymentSettingsProvider } from './data/payment-settings.ts';
export { recordCasePayment } from './data/record-case-payment.ts';
export {
  readSaleLines,
  readSaleTenders,
  type SaleLineSummary,
  type SaleTender,
} from './data/sale-tenders.ts';
export { releaseSurplus } from './data/surplus.ts';
export { withPayments } from './data/with-payments.ts';
export { paymentsPath } from './paths.ts';
export { collectOnCase } from './screens/collect/collect-on-case.tsx';
export { takeCustomerPayment } from './screens/customer-payment/take-customer-payment.tsx';
export { openPayment } from './screens/payment-detail/open-payment.tsx';
export { showPayments } from './screens/payments/show-payments.ts';
