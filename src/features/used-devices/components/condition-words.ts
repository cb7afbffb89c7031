import { usedDeviceConditions } from '#core/codes/used-devices.ts';
import { nameOfCode } from '#core/data/codes.ts';
import type { Translate } from '#core/l10n/text.ts';

/** The condition of a device in words. Codes that only a later version of the app knows are shown as they are. */
export function conditionWords(t: Translate, codes: readonly string[]): string[] {
  return codes.map((code) => nameOfCode(t, usedDeviceConditions, code));
}
