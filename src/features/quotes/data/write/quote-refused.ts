import { ExplainedError } from '#core/l10n/explained-error.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { ProblemText } from '#core/ui/form/form-problems.ts';

export const quoteNotFound = text('Devis introuvable.', 'Quote not found.', 'عرض السعر غير موجود.');

const reasons = {
  disabled: text(
    'Les devis sont désactivés dans les paramètres.',
    'Quotes are turned off in the settings.',
    'عروض الأسعار معطّلة في الإعدادات.',
  ),
  readOnly: text(
    "Ce devis n'est plus modifiable.",
    'This quote can no longer be edited.',
    'لم يعد هذا العرض قابلًا للتعديل.',
  ),
  invalidTransition: text(
    "Cette action n'est plus possible pour ce devis : vérifiez son statut.",
    'This action is no longer possible for this quote: check its status.',
    'لم يعد هذا الإجراء ممكنًا لهذا العرض: تحقّق من حالته.',
  ),
  expired: text(
    "Le devis a expiré : prolongez-le d'abord.",
    'The quote has expired: extend it first.',
    'انتهت صلاحية العرض: مدِّده أولًا.',
  ),
  partlyConverted: text(
    'Une partie du devis est déjà convertie : il ne peut plus être annulé.',
    'Part of the quote is already converted: it cannot be cancelled.',
    'جزء من العرض محوَّل بالفعل: لا يمكن إلغاؤه.',
  ),
};

/** The quote does not allow this action, perhaps because a colleague has changed it meanwhile. */
export class QuoteRefused extends ExplainedError {
  override name = 'QuoteRefused';

  constructor(code: keyof typeof reasons) {
    super(`QuoteRefused(${code})`, reasons[code]);
  }
}

/** The quote has a mistake. Forms usually find it before they save. */
export class QuoteInvalid extends ExplainedError {
  override name = 'QuoteInvalid';

  constructor(field: string, problem: Text | ProblemText) {
    const { text: words, values } = 'text' in problem ? problem : { text: problem, values: undefined };
    super(`QuoteInvalid(${field})`, words, values);
  }
}
