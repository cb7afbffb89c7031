/*
 * Holds shared texts as plain constants, each with all its languages. Nothing is translated when
 * the module loads: a page passes a constant to its `t`, which picks the words, so a change of
 * language needs no new constants.
 */
import { text } from './text.ts';

// Words that many pages use, for column titles and field labels.

export const amount = text('Montant', 'Amount', 'المبلغ');
export const balance = text('Solde', 'Balance', 'الرصيد');
export const branch = text('Succursale', 'Branch', 'الفرع');
/**
 * The caller gives `name`: in English, `{ name: 'Oran' }` makes "Branch: Oran". Without it,
 * `{name}` itself is shown.
 */
export const branchNamed = text('Succursale : {name}', 'Branch: {name}', 'الفرع: {name}');
export const chooseAnOption = text('Choisissez une option.', 'Choose an option.', 'اختر خيارًا.');
export const customer = text('Client', 'Customer', 'الزبون');
export const customers = text('Clients', 'Customers', 'الزبائن');
export const date = text('Date', 'Date', 'التاريخ');
export const devices = text('Appareils', 'Devices', 'الأجهزة');
export const difference = text('Écart', 'Difference', 'الفارق');
/**
 * Filled from `n`, as in `t(minutes, { n: 5 })`, which gives "5 min". It has no plural forms, so
 * `count` plays no part.
 */
export const minutes = text('{n} min', '{n} min', '{n} د');
export const name = text('Nom', 'Name', 'الاسم');
export const note = text('Note', 'Note', 'ملاحظة');
export const notes = text('Notes', 'Notes', 'ملاحظات');
export const notifications = text('Notifications', 'Notifications', 'الإشعارات');
export const optionalNote = text('Note (facultative)', 'Note (optional)', 'ملاحظة (اختيارية)');
export const paid = text('Payé', 'Paid', 'مدفوع');
export const payments = text('Paiements', 'Payments', 'المدفوعات');
export const phone = text('Téléphone', 'Phone', 'الهاتف');
export const reason = text('Motif', 'Reason', 'السبب');
export const repair = text('Réparation', 'Repair', 'الإصلاح');
export const sale = text('Vente', 'Sale', 'بيع');
export const repairs = text('Réparations', 'Repairs', 'الإصلاحات');
export const status = text('Statut', 'Status', 'الحالة');
/**
 * Shares its English word with `balance`, but differs in French and Arabic, so one can't replace
 * the other.
 */
export const stillOwed = text('Reste', 'Balance', 'الباقي');
export const supplier = text('Fournisseur', 'Supplier', 'المورّد');
export const totalPaid = text('Total payé', 'Total paid', 'إجمالي المدفوع');
export const type = text('Type', 'Type', 'النوع');
