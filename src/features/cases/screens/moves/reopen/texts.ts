/*
 * Holds the wording for reopening a repair: the form's title and fields, the warranty state of a
 * device, the warning when no warranty is left and the message once it is done. An entry gives one
 * sentence in French, English and Arabic, in that order. Placeholders in braces are filled by
 * name, so they must be spelled alike in all three languages.
 */
import { text } from '#core/l10n/text.ts';

export { reason } from '#core/l10n/words.ts';
export { closedOn } from '../../../texts.ts';
export { newForCustomer } from '../hand-over/texts.ts';

export const title = text(
  'Rouvrir la réparation · {reference}',
  'Reopen repair · {reference}',
  'إعادة فتح الإصلاح · {reference}',
);
/**
 * With n = 2 the English label reads “Reopen (cycle 2)”.
 */
export const reopenAs = text('Rouvrir (cycle {n})', 'Reopen (cycle {n})', 'إعادة الفتح (الدورة {n})');

export const devices = text('Appareils à rouvrir', 'Devices to reopen', 'الأجهزة المراد إعادة فتحها');
export const underWarrantyUntil = text(
  "Garantie jusqu'au {date}",
  'Under warranty until {date}',
  'الضمان حتى {date}',
);
export const outOfWarranty = text('Hors garantie', 'Out of warranty', 'خارج الضمان');
export const chooseDevice = text(
  'Sélectionnez au moins un appareil.',
  'Select at least one device.',
  'اختر جهازًا واحدًا على الأقل.',
);
/**
 * This advises a new repair but forbids nothing: reopenAnyway below has the wording for going
 * ahead.
 */
export const allOutOfWarranty = text(
  'Tous les appareils sont hors garantie : une nouvelle réparation est conseillée.',
  'Every device is out of warranty: a new repair is suggested.',
  'جميع الأجهزة خارج الضمان: يُنصح بإنشاء إصلاح جديد.',
);
export const note = text(
  'Problème signalé (note)',
  'Reported problem (note)',
  'المشكلة المبلغ عنها (ملاحظة)',
);
export const laborFree = text(
  "Main d'œuvre gratuite (garantie)",
  'Free labor (warranty)',
  'اليد العاملة مجانية (ضمان)',
);

/**
 * Question and button repeat the same verb, so a change to one belongs in the other too.
 */
export const reopenAnyway = {
  title: text(
    'Hors garantie — rouvrir quand même ?',
    'Out of warranty — reopen anyway?',
    'خارج الضمان — إعادة الفتح رغم ذلك؟',
  ),
  confirm: text('Rouvrir quand même', 'Reopen anyway', 'إعادة الفتح رغم ذلك'),
};
export const reopened = text(
  'Réparation {reference} rouverte (cycle {n})',
  'Repair {reference} reopened (cycle {n})',
  'تمت إعادة فتح الإصلاح {reference} (الدورة {n})',
);
/** A note for the staff. */
export const formerRemark = text(
  'Remarque du dépôt du {date} : {remark}',
  'Remark from the drop-off on {date}: {remark}',
  'ملاحظة الإيداع بتاريخ {date}: {remark}',
);
