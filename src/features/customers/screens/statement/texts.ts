import { text } from '#core/l10n/text.ts';

export const title = text('Relevé de compte', 'Account statement', 'كشف الحساب');
export const explained = text(
  'Réparations, paiements et solde sur la période, à imprimer ou en PDF.',
  'Repairs, payments and balance over the period, to print or as a PDF.',
  'الإصلاحات والمدفوعات والرصيد خلال الفترة، للطباعة أو بصيغة PDF.',
);
export const print = text('Aperçu et impression', 'Preview and print', 'معاينة وطباعة');
export const share = text('Partager le PDF', 'Share the PDF', 'مشاركة ملف PDF');
export const period = text('Période', 'Period', 'الفترة');
export const language = text('Langue', 'Language', 'اللغة');
export const loadFailed = text(
  'Impossible de charger le relevé.',
  'The statement could not be loaded.',
  'تعذر تحميل كشف الحساب.',
);
export const opening = text("Solde d'ouverture", 'Opening balance', 'الرصيد الافتتاحي');
export const closing = text('Solde de clôture', 'Closing balance', 'الرصيد الختامي');
export const totalDue = text('Total dû', 'Total due', 'إجمالي المستحق');
export const nothing = text(
  'Aucun mouvement sur la période.',
  'No entries in this period.',
  'لا توجد حركات خلال هذه الفترة.',
);
export const repair = text('Réparation', 'Repair', 'إصلاح');
export const payment = text('Paiement', 'Payment', 'دفعة');
export const writeOff = text('Passage en perte', 'Write-off', 'شطب الدين');
export const refund = text('Remboursement', 'Refund', 'استرداد');
export const reversal = text('Contre-passation', 'Reversal', 'عكس العملية');
export const inProgress = text('en cours', 'in progress', 'جارٍ');
export const french = text('Français', 'French', 'الفرنسية');
export const arabic = text('Arabe', 'Arabic', 'العربية');
export const english = text('Anglais', 'English', 'الإنجليزية');
export const both = text('Français + arabe', 'French + Arabic', 'الفرنسية + العربية');
