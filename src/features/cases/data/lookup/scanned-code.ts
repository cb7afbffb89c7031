import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';

/** What a scanned or typed code says: which repair it means, and how. */
export type ScannedCode =
  | { readonly kind: 'trackingLink'; readonly token: string }
  | { readonly kind: 'reference'; readonly reference: string }
  | { readonly kind: 'text'; readonly text: string };

const trackingLink = /^https?:\/\/[^/\s]+\/t\/([\w-]{16,64})\/?$/;

// References given offline also hold the device's code: `MNT-A3-000012`. A label ends with the number of the device.
const reference = /^([A-Z]{2,6}-(?:[A-Z0-9]{2,3}-){0,2}\d{6}(?:-R\d+)?)(?:-\d{1,2})?$/;

/** `readScannedCode('mnt-000123-r1-2')` is the reference `MNT-000123-R1`. */
export function readScannedCode(scanned: string): ScannedCode {
  const text = withoutMarks(scanned).trim();
  const token = trackingLink.exec(text)?.[1];
  if (token) return { kind: 'trackingLink', token };
  const found = reference.exec(toLatinDigits(text).toUpperCase())?.[1];
  return found ? { kind: 'reference', reference: found } : { kind: 'text', text };
}
