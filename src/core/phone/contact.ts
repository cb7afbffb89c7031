import { normalizePhone } from './phone.ts';

/** Calls a number with whatever this device makes calls with. */
export function callPhone(phone: string): void {
  location.assign(`tel:${normalizePhone(phone)}`);
}

/** Opens the customer's chat in WhatsApp, beside the app. */
export function openWhatsApp(phone: string): void {
  open(`https://wa.me/${normalizePhone(phone).replace('+', '')}`, '_blank', 'noopener');
}
