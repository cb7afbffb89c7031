import { formatPhone } from '#core/phone/phone.ts';
import { maskPhoneDigits } from './mask-phone.ts';
import type { DocumentPrintSettings } from './print-settings.ts';

/** A customer's number as the shop wants it on papers that others may see. */
export function customerPhone(
  phone: string,
  { maskCustomerPhone }: Pick<DocumentPrintSettings, 'maskCustomerPhone'>,
): string {
  return maskCustomerPhone ? maskPhoneDigits(phone) : formatPhone(phone, { bare: true });
}
