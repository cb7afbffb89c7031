import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import type { Period } from '#core/time/period.ts';
import {
  everyPayment,
  type PaymentFilter,
  paymentsOfDays,
  paymentsPeriodProvider,
} from '../../data/payments-of-days.ts';
import { paymentsPath } from '../../paths.ts';

/** Opens the list of payments at those of some days: `showPayments(container, today, { methods: new Set(['cash']) })`. */
export function showPayments(
  container: Container,
  period: Period,
  filter: Partial<PaymentFilter> = {},
): void {
  container.set(paymentsPeriodProvider, period);
  container.set(paymentsOfDays.filter, { ...everyPayment, ...filter });
  container.read(navigatorProvider).go(paymentsPath);
}
