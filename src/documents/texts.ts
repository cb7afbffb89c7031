/*
 * Keeps wording that documents have in common, each entry in the order French, English, Arabic.
 * Document code imports the module as `texts` and passes an entry to `t.join` or `t.lines`, which
 * turn it into the words to print. The re-exported words let it reach general terms through the
 * same import.
 */
import { text } from '#core/l10n/text.ts';

export { amount, customer, date, phone, repair } from '#core/l10n/words.ts';

// Texts that several documents share.

export const receivedBy = text('Reçu par', 'Received by', 'استلمه');
export const promisedDate = text('Date promise', 'Promised date', 'التاريخ الموعود');
export const device = text('Appareil', 'Device', 'الجهاز');
export const serial = text('IMEI / N° de série', 'IMEI / serial no.', 'IMEI / الرقم التسلسلي');
export const reportedProblem = text('Panne signalée', 'Reported problem', 'العطل المُبلَّغ عنه');
export const accessories = text('Accessoires', 'Accessories', 'الملحقات');
/**
 * The state of the device, not terms of sale such as `quoteConditions`.
 */
export const condition = text('État', 'Condition', 'الحالة');
export const checksAtIntake = text("Tests à l'entrée", 'Checks at drop-off', 'فحوصات الاستلام');
export const checksAtHandover = text('Tests à la remise', 'Checks at hand-over', 'فحوصات التسليم');
/**
 * The sign is the same in the three languages, but as a text it can be passed wherever the other
 * headings are.
 */
export const number = text('#', '#', '#');
export const description = text('Désignation', 'Description', 'البيان');
export const diagnosisFee = text('Frais de diagnostic', 'Diagnosis fee', 'رسوم التشخيص');
export const labour = text("Main d'œuvre", 'Labour', 'اليد العاملة');
/**
 * In French this word also means hand-over, as in `checksAtHandover`, so the two entries must stay
 * apart.
 */
export const discount = text('Remise', 'Discount', 'الخصم');
export const rounding = text('Arrondi', 'Rounding', 'التقريب');
export const total = text('Total', 'Total', 'الإجمالي');
/**
 * `totalsBlocks` uses this label when it is given taxes, and `total` when it is not.
 */
export const totalWithTax = text('Total TTC', 'Total incl. tax', 'الإجمالي شامل الضريبة');
/**
 * `totalsBlocks` works this figure out backwards: the total, less the rounding, less the taxes as
 * printed.
 */
export const totalWithoutTax = text('Total HT', 'Total excl. tax', 'الإجمالي دون الضريبة');
/**
 * `{rate}` is filled in by `totalsBlocks` and has to stay in each language. Without it, the lines
 * of two tax rates would look the same.
 */
export const tax = text('TVA {rate}', 'VAT {rate}', 'الضريبة {rate}');
export const paid = text('Payé', 'Paid', 'المدفوع');
export const balanceDue = text('Reste à payer', 'Balance due', 'المبلغ المستحق');
export const stampDuty = text('Droit de timbre', 'Stamp duty', 'حق الطابع');
export const customerSignature = text('Signature client', 'Customer signature', 'توقيع الزبون');
export const shopStamp = text('Cachet atelier', 'Shop stamp', 'ختم الورشة');
export const warrantyUntil = text("Garantie jusqu'au", 'Warranty until', 'الضمان إلى غاية');
export const validUntil = text("Valable jusqu'au", 'Valid until', 'صالح إلى غاية');
export const quote = text('DEVIS', 'QUOTE', 'عرض سعر');
export const quoteConditions = text(
  "Devis valable pour la durée indiquée, sous réserve de la découverte d'une panne supplémentaire. Les prix sont indiqués par appareil.",
  'Quote valid for the period shown, subject to any further fault found. Prices are per device.',
  'عرض السعر صالح للمدة المذكورة، مع الاحتفاظ بحق التعديل عند اكتشاف عطل إضافي. الأسعار مذكورة لكل جهاز.',
);
/**
 * One caption holds both the approval and the signature, while `customerSignature` holds the
 * signature alone.
 */
export const quoteApproval = text(
  'Bon pour accord — signature client',
  'Approved — customer signature',
  'موافَق عليه — توقيع الزبون',
);
export const deliveredOn = text('Livré le', 'Delivered on', 'سُلّم في');
export const paymentReceipt = text('REÇU DE PAIEMENT', 'PAYMENT RECEIPT', 'وصل دفع');
export const amountReceived = text('MONTANT REÇU', 'AMOUNT RECEIVED', 'المبلغ المستلم');
export const totalCollected = text('Total encaissé', 'Total collected', 'إجمالي المحصّل');
/**
 * The English equals that of `receivedBy`, but the French and Arabic differ, so the two cannot be
 * merged.
 */
export const collectedBy = text('Encaissé par', 'Received by', 'حصّله');
export const thanks = text('Merci pour votre confiance', 'Thank you for your trust', 'شكرًا على ثقتكم');
export const quantity = text('Qté', 'Qty', 'الكمية');
export const unitPrice = text('Prix unitaire', 'Unit price', 'سعر الوحدة');
/**
 * `totalsBlocks` leaves this line out when the subtotal is undefined. A subtotal of 0 is still
 * printed.
 */
export const subtotal = text('Sous-total', 'Subtotal', 'المجموع الفرعي');
/** Stands for a repair, sale or payment of a branch whose records this device does not have. */
export const otherBranch = text('Autre succursale', 'Other branch', 'فرع آخر');
export const addedToCredit = text(
  'Gardé en avoir client',
  'Added to customer credit',
  'أُضيف إلى رصيد الزبون',
);
