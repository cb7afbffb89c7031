import { usedDeviceConditions } from '#core/codes/used-devices.ts';
import type { Translate } from '#core/l10n/text.ts';

/** What was seen on a device, in words. What only a later version knows is shown as it is stored. */
export function conditionWords(t: Translate, codes: readonly string[]): string[] {
  return codes.map((code) => (usedDeviceConditions.has(code) ? t(usedDeviceConditions.labels[code]) : code));
}
