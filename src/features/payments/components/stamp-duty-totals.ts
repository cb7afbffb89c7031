import { type Translate, text } from '#core/l10n/text.ts';
import { stampDuty as stampDutyLabel } from '../texts.ts';

const toCollect = text('À encaisser', 'To collect', 'المبلغ المطلوب تحصيله');

/** Lines for `Totals`: the stamp duty that a customer pays on top of an amount, and what they hand over. None without duty. */
export function stampDutyTotals(
  t: Translate,
  { amount, stampDuty }: { readonly amount: number; readonly stampDuty: number },
) {
  if (stampDuty === 0) return [];
  return [
    { label: t(stampDutyLabel), amount: stampDuty },
    { label: t(toCollect), amount: amount + stampDuty, sum: true },
  ];
}
