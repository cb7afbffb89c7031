import type { Container } from '#core/providers/index.ts';
import { visitFiltered } from '#core/shop/visit-filtered.ts';
import type { Period } from '#core/time/period.ts';
import { type PaymentFilter, paymentsOfDays, paymentsPeriodProvider } from '../../data/payments-of-days.ts';
import { paymentsPath } from '../../paths.ts';

/**
 * Opens the list of payments with days and a filter that last for this visit: `showPayments(container, today, {
 * methods: cash })`.
 */
export async function showPayments(
  container: Container,
  period: Period,
  filter: Partial<PaymentFilter> = {},
): Promise<void> {
  const own = container.read(paymentsPeriodProvider);
  container.set(paymentsPeriodProvider, period);
  await visitFiltered(container, paymentsPath, paymentsOfDays, filter);
  container.set(paymentsPeriodProvider, own);
}
