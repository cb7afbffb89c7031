import { isJsonObject } from '#core/data/json.ts';
import { isValidId } from '#core/data/new-id.ts';

/** What an event is about, as it is logged: texts, numbers, and lists and objects of them. */
export type LogContext = Readonly<Record<string, unknown>>;

/** Values under these names are never logged. */
const sensitiveLogKeys = new Set([
  'name',
  'first_name',
  'last_name',
  'customer_name',
  'phone',
  'primary_phone',
  'email',
  'address',
  'password',
  'current_password',
  'pin',
  'secret',
  'secret_value',
  'value',
  'otp',
  'token',
  'access_token',
  'refresh_token',
  'authorization',
  'cookie',
  'body',
  'data',
  'request_body',
  'response_body',
  'note',
  'notes',
  'message',
]);

/** Removes personal and secret data, judging by the names of the entries and by the look of the texts. */
export function redactContext(context: LogContext): LogContext {
  return Object.fromEntries(
    Object.entries(context).map(([key, value]) => [
      key,
      sensitiveLogKeys.has(key.toLowerCase()) ? '[redacted]' : redactValue(value),
    ]),
  );
}

function redactValue(value: unknown): unknown {
  if (typeof value === 'string') return redactText(value);
  if (Array.isArray(value)) return value.map(redactValue);
  // As JSON an error would be empty.
  if (value instanceof Error) return redactText(String(value));
  return isJsonObject(value) ? redactContext(value) : value;
}

const uuid = /([0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12})/i;
// The lookbehind makes it try each word once, not each letter: otherwise long texts take minutes.
const email = /(?<![\w.+-])[\w.+-]+@[\w-]+(\.[\w-]+)+/g;
const bearerToken = /Bearer\s+\S+/gi;
const phone = /\+?\p{Nd}(?:[\s.-]?\p{Nd}){7,}/gu;

/**
 * Turns `Call 0550 12 34 56` into `Call [phone]`, and does the same to e-mail addresses and tokens. Ids stay, so that the rows
 * can be found.
 */
export function redactText(text: string): string {
  return text
    .split(uuid)
    .map((part, index) => (index % 2 === 1 ? part : redactPart(part)))
    .join('');
}

function redactPart(text: string): string {
  return text
    .replace(email, '[email]')
    .replace(bearerToken, 'Bearer [token]')
    .replace(phone, (found) => (found.match(/\p{Nd}/gu)!.length <= 15 ? '[phone]' : found));
}

/** An address without its query, and without parts of the path that may be a number or a key. */
export function redactHttpPath(address: string): string {
  try {
    // A path alone has no scheme, so this one is used for parsing.
    const { protocol, host, pathname } = new URL(address, 'path:/');
    const steps = pathname.split('/').map((step) => redactStep(decodeURIComponent(step)));
    return (host && `${protocol}//${host}`) + steps.join('/');
  } catch {
    return '[redacted]';
  }
}

function redactStep(step: string): string {
  const isHarmless = step.length <= 24 && !/\d{5,}/.test(step);
  return isHarmless || isValidId(step) ? step : ':redacted';
}
