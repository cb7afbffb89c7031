/*
 * Holds the wording shown when an expense can no longer be changed, and when a cash expense is
 * refused because the register is closed. The texts written here give French, English and Arabic,
 * in that order.
 */
import { text } from '#core/l10n/text.ts';
import { voided } from '../../texts.ts';

/** What is said of an expense that can no longer be changed. */
export const lockTexts = {
  voided,
  buyback: text(
    "Dépense liée à un rachat d'appareil : elle se gère depuis l'appareil d'occasion.",
    'Expense of a used-device buyback: it is managed from the used device.',
    'مصروف مرتبط بشراء جهاز مستعمل: يُدار من صفحة الجهاز.',
  ),
  sessionClosed: text(
    'La caisse de cette dépense est clôturée : elle ne peut plus être modifiée ni annulée.',
    "This expense's cash session is closed: it can no longer be edited or voided.",
    'صندوق هذا المصروف مُقفل: لم يعد بالإمكان تعديله أو إلغاؤه.',
  ),
  earlierDay: text(
    'Une dépense hors espèces ne se modifie que le jour de sa saisie. Annulez-la et créez-en une nouvelle.',
    'A non-cash expense can only be edited on the day it was recorded. Void it and record a new one.',
    'المصروف غير النقدي يُعدَّل فقط يوم تسجيله. ألغِه وأنشئ مصروفًا جديدًا.',
  ),
};

/**
 * Narrower than `openRegisterFirst`, which speaks of payments and expenses alike.
 * `CashRegisterClosed` accepts a text like this in place of that default.
 */
export const openBeforeSpending = text(
  "Ouvrez la caisse avant d'enregistrer une dépense en espèces.",
  'Open the register before recording a cash expense.',
  'افتح الصندوق قبل تسجيل مصروف نقدي.',
);
