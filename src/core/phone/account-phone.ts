import { parsePhone, storedPhone } from './phone.ts';

/**
 * The number that somebody signs in with, in international form. Algerian ones must be mobile numbers, as codes are sent to
 * them.
 */
export function accountPhone(text: string): string | undefined {
  const phone = parsePhone(text);
  if (!phone || (phone.countryCode === '213' && phone.national.length < 9)) return undefined;
  return storedPhone(text);
}
