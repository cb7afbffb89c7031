import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';

/** What a label, a receipt or somebody's typing says of a repair. */
export type ScannedCode =
  | { readonly kind: 'trackingLink'; readonly token: string }
  | { readonly kind: 'reference'; readonly reference: string }
  | { readonly kind: 'text'; readonly text: string };

const trackingLink = /^https?:\/\/[^/\s]+\/t\/([\w-]{16,64})\/?$/;

// Numbers given without a connection carry the device's code as well. A label ends with which device it is on.
const reference = /^([A-Z]{2,6}-(?:[A-Z0-9]{2,3}-){0,2}\d{6}(?:-R\d+)?)(?:-\d{1,2})?$/;

/** `readScannedCode('mnt-000123-r1-2')` is the reference `MNT-000123-R1`. */
export function readScannedCode(scanned: string): ScannedCode {
  const text = withoutMarks(scanned).trim();
  const token = trackingLink.exec(text)?.[1];
  if (token) return { kind: 'trackingLink', token };
  const found = reference.exec(toLatinDigits(text).toUpperCase())?.[1];
  return found ? { kind: 'reference', reference: found } : { kind: 'text', text };
}
