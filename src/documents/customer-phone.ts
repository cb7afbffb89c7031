import { formatPhone } from '#core/phone/phone.ts';
import type { DocumentPrintSettings } from './print-settings.ts';

/** A phone number as people read it, kept on one line. */
export function wholePhone(phone: string): string {
  return formatPhone(phone, { bare: true }).replaceAll(' ', '\u00a0');
}

/** A customer's phone number as the shop's settings show it on documents: partly hidden, `0555 •• •• 56`, or whole. */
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
