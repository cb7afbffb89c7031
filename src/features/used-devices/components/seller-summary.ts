/*
 * Sums up in one line who sold a device, showing no more of the ID number than its stored end.
 */
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import type { Translate } from '#core/l10n/text.ts';
import type { UsedDevice } from '../data/stock/used-device.ts';
import { sellerErased } from './texts.ts';

/** `••••6543` for `6543`. */
export const maskedIdNumber = (end: string) => `••••${end}`;

/** `Omar Belkacem · ••••6543`. Empty for members who may not see sellers. */
export function sellerSummary(
  t: Translate,
  { seller, sellerDataPurgedAt }: Pick<UsedDevice, 'seller' | 'sellerDataPurgedAt'>,
): string {
  // Comes before the check for erased data, so without a seller the result is empty even if a
  // purge date is set.
  if (!seller) return '';
  if (sellerDataPurgedAt !== null) return t(sellerErased);
  return joinFacts([seller.sellerName, seller.idNumberEnd && isolate(maskedIdNumber(seller.idNumberEnd))]);
}
