import { formatPhone } from '#core/phone/phone.ts';
import type { DocumentPrintSettings } from './print-settings.ts';

/** A number as it is read, which never goes on in the next line. */
export function wholePhone(phone: string): string {
  return formatPhone(phone, { bare: true }).replaceAll(' ', '\u00a0');
}

/** A customer's number as the shop wants it on papers that others may see: `0555 •• •• 56`, or whole. */
export function customerPhone(
  phone: string,
  { maskCustomerPhone }: Pick<DocumentPrintSettings, 'maskCustomerPhone'>,
): string {
  const whole = wholePhone(phone);
  return maskCustomerPhone ? masked(whole.replace(/\D/g, '')) : whole;
}

function masked(digits: string): string {
  const isShort = digits.length < 6;
  const hidden = '•'.repeat(Math.max(0, digits.length - (isShort ? 2 : 6)));
  const last = digits.slice(-2);
  if (isShort) return hidden + last;
  return [digits.slice(0, 4), ...(hidden.match(/••?/g) ?? []), last].join('\u00a0');
}
