import { openUrlProvider } from '#core/device/capabilities.ts';
import type { Container } from '#core/providers/index.ts';
import { normalizePhone } from './phone.ts';

/** Calls a number with whatever this device makes calls with. */
export function callPhone(container: Container, phone: string): void {
  container.read(openUrlProvider)(`tel:${normalizePhone(phone)}`);
}

/** Begins a text message to a number. */
export function openSms(container: Container, phone: string): void {
  container.read(openUrlProvider)(`sms:${normalizePhone(phone)}`);
}

/** Opens somebody's chat in WhatsApp. */
export function openWhatsApp(container: Container, phone: string): void {
  container.read(openUrlProvider)(`https://wa.me/${normalizePhone(phone).replace('+', '')}`);
}
