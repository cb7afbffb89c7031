import { isolate } from '#core/l10n/isolate.ts';

interface PhoneNumber {
  readonly countryCode: '213' | '33' | '44';
  /** Without the leading 0 for calls within the country. */
  readonly national: string;
}

const countries = [
  ['213', /^([567]\d{8}|[234]\d{7})$/],
  ['33', /^[1-9]\d{8}$/],
  ['44', /^\d{10}$/],
] as const;

/**
 * Recognises phone numbers from Algeria, France and the United Kingdom, however they are typed. Without a country code the
 * number is Algerian.
 *
 *     parsePhone('0555 12 34 56') // { countryCode: '213', national: '555123456' }
 */
export function parsePhone(text: string): PhoneNumber | undefined {
  const number = normalizePhone(text).replace(/^0/, '+213');
  for (const [countryCode, pattern] of countries) {
    if (!number.startsWith(`+${countryCode}`)) continue;
    const national = number.slice(countryCode.length + 1);
    return pattern.test(national) ? { countryCode, national } : undefined;
  }
  return undefined;
}

/** The number in Latin digits, with a leading `+` if it has a country code. */
export function normalizePhone(text: string): string {
  return text
    .replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) & 0xf))
    .replace(/[^\d+]/g, '')
    .replace(/^00/, '+');
}

/**
 * Whether a phone can receive messages. Only Algerian numbers show if they are mobile ones, so all others are accepted.
 */
export function takesMessages(text: string): boolean {
  const phone = parsePhone(text);
  return phone !== undefined && (phone.countryCode !== '213' || /^[567]/.test(phone.national));
}

/** Formats a phone number in pairs of digits. Any other text stays as it is. */
export function formatPhone(text: string, options: { bare?: boolean } = {}): string {
  const phone = parsePhone(text);
  const shown = phone ? display(phone) : text;
  return options.bare ? shown : isolate(shown);
}

/** The form in which a typed number is stored and sent, `+213555123456`; undefined if it is no phone number. */
export function storedPhone(text: string): string | undefined {
  const phone = parsePhone(text);
  return phone && `+${phone.countryCode}${phone.national}`;
}

function display({ countryCode, national }: PhoneNumber): string {
  switch (countryCode) {
    case '213':
      return `0${national.slice(0, -6)} ${pairs(national.slice(-6))}`;
    case '33':
      return `+33 ${national[0]} ${pairs(national.slice(1))}`;
    case '44':
      return `+44 ${national.slice(0, 2)} ${national.slice(2, 6)} ${national.slice(6)}`;
  }
}

function pairs(digits: string): string {
  return digits.replace(/\B(?=(..)+$)/g, ' ');
}
