/*
 * Holds the words that explain why a repair refuses a change, and the error that carries them to
 * the screen. Whoever refuses throws `CaseEditRefused` with a code, which selects the words from
 * `reasons`. Deletion is finer: its blocks share the code `case_not_deletable`, and `deleteCase`
 * passes the words of the block it found.
 */
import { errorTexts } from '#core/l10n/error-texts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { type Text, type TextValues, text } from '#core/l10n/text.ts';

export const notChanged = text(
  "La modification n'a pas pu être enregistrée.",
  'The change could not be saved.',
  'تعذر حفظ التعديل.',
);

/**
 * The number is part of the words, while `addDevice` compares with `MOST_DEVICES`. If that limit
 * changes, all three languages have to follow.
 */
export const tooManyDevices = text(
  'Une réparation compte au plus 20 appareils.',
  'A repair holds at most 20 devices.',
  'يضم الإصلاح 20 جهازًا على الأكثر.',
);

/** The reasons why a repair cannot be deleted. `deletionBlock` finds the one that applies. */
export const deletionBlocks = {
  status: errorTexts['errors.case_not_deletable.detail_status'],
  visits: text(
    'Cette réparation a déjà été rendue une fois : elle ne peut pas être supprimée.',
    'This repair was handed back once before: it cannot be deleted.',
    'سبق تسليم هذا الإصلاح: لا يمكن حذفه.',
  ),
  payments: text(
    'Un paiement a été enregistré : la réparation peut être annulée, mais pas supprimée.',
    'A payment was recorded: the repair can be cancelled, but not deleted.',
    'سُجّلت دفعة: يمكن إلغاء الإصلاح، لا حذفه.',
  ),
  parts: text(
    'Des pièces ont été utilisées : la réparation ne peut pas être supprimée.',
    'Parts were used: the repair cannot be deleted.',
    'تم استعمال قطع: لا يمكن حذف الإصلاح.',
  ),
};

/**
 * The keys are the codes that the error accepts. `removalBlock` returns some of them as they are,
 * so a key renamed here must be renamed there too.
 */
const reasons = {
  last_item: errorTexts['errors.last_item.detail'],
  item_has_used_parts: errorTexts['errors.item_has_used_parts.detail'],
  estimate_locked: text(
    "Le prix estimé se modifie seulement avant la réponse du client ; ensuite c'est le devis qui compte.",
    'The estimated price can change only before the customer answers; after that the quote counts.',
    'يُعدَّل السعر التقديري فقط قبل رد الزبون؛ بعد ذلك يُعتمد عرض السعر.',
  ),
  max_items: tooManyDevices,
  // Screens do not offer these changes. People read these words only if a colleague moved the repair on meanwhile.
  case_closed: errorTexts['errors.case_closed.detail'],
  items_locked: errorTexts['errors.items_locked.detail'],
  item_decision_locked: errorTexts['errors.item_decision_locked.detail'],
  case_not_deletable: deletionBlocks.status,
};

/** The repair does not allow this change any more. */
export class CaseEditRefused extends ExplainedError {
  override name = 'CaseEditRefused';

  /**
   * Words that are passed in replace those of the code. The values are for words with gaps, such
   * as the label of the status that `deleteCase` hands over.
   */
  constructor(code: keyof typeof reasons, words: Text = reasons[code], values?: TextValues) {
    super(`CaseEditRefused(${code})`, words, values);
  }
}
