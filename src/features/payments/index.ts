// The screens and components that other features show, and the paths to them.

export { CasePaymentsSection } from './components/case-payments-section.tsx';
export { CustomerPaymentsPanel } from './components/customer-payments-panel.tsx';
export { MethodAmountField } from './components/method-amount-field.tsx';
export { paymentMethodIcons } from './components/payment-icons.ts';
export { PaymentMethodField } from './components/payment-method-field.tsx';
export { PaymentMethodFilter } from './components/payment-method-filter.tsx';
export { PaymentRow } from './components/payment-row.tsx';
export { needsConnection } from './components/server-needed-notice.tsx';
export { useMoneyBackText } from './components/use-money-back-text.ts';
export { paymentsPath } from './paths.ts';
export { collectOnCase } from './screens/collect/collect-on-case.tsx';
export { writeOffSale } from './screens/corrections/customer-corrections.tsx';
export { writeOffRest } from './screens/corrections/texts.ts';
export { takeCustomerPayment } from './screens/customer-payment/take-customer-payment.tsx';
export { openPayment } from './screens/payment-detail/open-payment.tsx';
export { showPayments } from './screens/payments/show-payments.ts';
