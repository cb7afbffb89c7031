/*
 * Replaces the digits between the first four and the last two with dots, or all but the last two
 * in a number under six digits.
 */
import { formatPhone } from '#core/phone/phone.ts';

/** A customer's number for papers that lie around: `0555 •• •• 56`. */
export function maskPhoneDigits(phone: string): string {
  const digits = formatPhone(phone, { bare: true }).replace(/\D/g, '');
  // `Math.max` matters for fewer than two digits, because `repeat` throws on a negative count.
  const hidden = '•'.repeat(Math.max(0, digits.length - (digits.length < 6 ? 2 : 6)));
  const last = digits.slice(-2);
  if (digits.length < 6) return hidden + last;
  return [digits.slice(0, 4), ...(hidden.match(/••?/g) ?? []), last].join(' ');
}
