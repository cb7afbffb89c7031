import { type Translate, text } from '#core/l10n/text.ts';
import type { QuoteSummary } from './quote-summary.ts';

export const counterItems = text('Articles comptoir', 'Counter items', 'مواد البيع المباشر');

/** The devices of a quote in a few words: `Galaxy A12 · +2`. */
export function quotedDevices(
  { firstDevice, deviceCount, counterLineCount }: QuoteSummary,
  t: Translate,
): string {
  if (deviceCount === 0) return counterLineCount > 0 ? t(counterItems) : '';
  return [firstDevice?.trim(), deviceCount > 1 && `+${deviceCount - 1}`].filter(Boolean).join(' · ');
}
