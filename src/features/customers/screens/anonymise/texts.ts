/*
 * Holds the words of the anonymise dialog and of the messages before and after it, each in French,
 * English and Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export const anonymise = text('Anonymiser', 'Anonymize', 'إخفاء الهوية');
export const openRepairs = text(
  "Ce client a des réparations en cours : terminez-les avant de l'anonymiser.",
  'This customer has repairs in progress: finish them before anonymising.',
  'لدى هذا الزبون إصلاحات جارية: أنهها قبل إخفاء هويته.',
);
export const openBalance = text(
  "Soldez d'abord la dette ou l'avoir de ce client.",
  "Settle this customer's debt or credit first.",
  'سوِّ أولًا دين هذا الزبون أو رصيده الدائن.',
);
export const done = text('Client anonymisé.', 'Customer anonymised.', 'تم إخفاء هوية الزبون.');
export const explained = text(
  "Les données personnelles de ce client seront effacées définitivement : nom, téléphones, adresse, notes, tags et pièces d'identité de ses réparations. Les réparations et les paiements gardent leurs montants.",
  "This customer's personal data will be erased for good: name, phones, address, notes, tags and the ID documents of their repairs. Repairs and payments keep their amounts.",
  'سيتم حذف البيانات الشخصية لهذا الزبون نهائيًا: الاسم والهواتف والعنوان والملاحظات والوسوم ووثائق الهوية في إصلاحاته. تحتفظ الإصلاحات والدفعات بمبالغها.',
);
export const reason = text(
  'Motif (demande du client…)',
  "Reason (customer's request…)",
  'السبب (طلب الزبون…)',
);
/**
 * The word to type is the same in all three languages. It has to remain one of the words that the
 * dialog's check accepts, or nobody could follow this instruction.
 */
export const word = text(
  'Tapez ANONYMISER pour confirmer',
  'Type ANONYMISER to confirm',
  'اكتب «ANONYMISER» للتأكيد',
);
/**
 * Used both when the dialog's own check fails and when the server reports a mismatch.
 */
export const wordWrong = text(
  'Saisissez exactement « ANONYMISER » pour confirmer.',
  'Type exactly “ANONYMISER” to confirm.',
  'اكتب «ANONYMISER» تمامًا للتأكيد.',
);
/**
 * The dialog fills in {name}, so the placeholder must keep this spelling in each language.
 */
export const title = text('Anonymiser {name}', 'Anonymise {name}', 'إخفاء هوية {name}');
