/*
 * Opens the panel of one payment by its id, beside the page when the screen is wide.
 */
import type { Container } from '#core/providers/index.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { PaymentPanel } from './payment-panel.tsx';

export function openPayment(container: Container, paymentId: string): Promise<unknown> {
  return showModal(container, <PaymentPanel paymentId={paymentId} />, { sidePanelOnWide: true });
}
