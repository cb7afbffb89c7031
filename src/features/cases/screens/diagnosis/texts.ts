/*
 * Holds the wording of the diagnosis dialog in French, English and Arabic, with some texts taken
 * over from other places so that they read the same there.
 */
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { reportedProblem } from '../../texts.ts';

export { laborFree } from '../moves/reopen/texts.ts';

/**
 * The form fills in the reference by name, so the placeholder has to be spelled alike in all three
 * languages.
 */
export const title = text('Diagnostic · {reference}', 'Diagnosis · {reference}', 'التشخيص · {reference}');
export const fields = {
  reportedProblem,
  diagnosis: text('Panne constatée', 'Diagnosed problem', 'العطل المُشخَّص'),
  notRepairable: text('Irréparable', 'Not repairable', 'لا يمكن إصلاحه'),
  reason: words.reason,
  proposedRepair: text('Réparation proposée', 'Proposed repair', 'الإصلاح المقترح'),
  laborPrice: text("Main d'œuvre", 'Labor', 'اليد العاملة'),
  proposedPrice: text('Prix proposé', 'Proposed price', 'السعر المقترح'),
};
export const suggestedPrices = text('Tarifs suggérés', 'Suggested prices', 'التعريفات المقترحة');
/**
 * Both placeholders are needed in each language, as word order may differ but names may not.
 */
export const applyPrice = text(
  'Appliquer {repair} ({price})',
  'Apply {repair} ({price})',
  'تطبيق {repair} ({price})',
);
export const quoteTotal = text('Total du devis', 'Quote total', 'إجمالي عرض السعر');
/**
 * Labels the second total, which the form shows only when it differs from the quote total.
 */
export const withAllBesides = text(
  'Le client paiera, frais, taxe et remise compris',
  'The customer will pay, with fees, tax and discount',
  'سيدفع الزبون، مع المصاريف والضريبة والخصم',
);
