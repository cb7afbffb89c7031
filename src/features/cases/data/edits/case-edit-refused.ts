import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';

export const notChanged = text(
  "La modification n'a pas pu être enregistrée.",
  'The change could not be saved.',
  'تعذر حفظ التعديل.',
);

export const tooManyDevices = text(
  'Une réparation compte au plus 20 appareils.',
  'A repair holds at most 20 devices.',
  'يضم الإصلاح 20 أجهزة على الأكثر.',
);

const reasons = {
  last_item: text(
    'Une réparation garde au moins un appareil.',
    'A repair keeps at least one device.',
    'يجب أن يبقى جهاز واحد على الأقل في الإصلاح.',
  ),
  item_has_used_parts: text(
    "Des pièces ont été utilisées sur cet appareil : retirez-les d'abord.",
    'Parts were used on this device: remove them first.',
    'تم استعمال قطع على هذا الجهاز: أزلها أولاً.',
  ),
  estimate_locked: text(
    "Le prix estimé se modifie seulement avant la réponse du client ; ensuite c'est le devis qui compte.",
    'The estimated price can change only before the customer answers; after that the quote counts.',
    'يُعدَّل السعر التقديري فقط قبل رد الزبون؛ بعد ذلك يُعتمد عرض السعر.',
  ),
  max_items: tooManyDevices,
  // Only who changes a repair at the same moment meets these.
  case_closed: notChanged,
  items_locked: notChanged,
  item_decision_locked: notChanged,
  case_not_deletable: notChanged,
};

/** The repair has come too far for the change. */
export class CaseEditRefused extends ExplainedError {
  override name = 'CaseEditRefused';

  constructor(code: keyof typeof reasons) {
    super(`CaseEditRefused(${code})`, reasons[code]);
  }
}
