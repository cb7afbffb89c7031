/*
 * Gives columns their readable names in French, English and Arabic, and finds the codes that a
 * column can contain. Names are looked up by the column alone, so `status` reads the same for
 * every table. Codes are looked up by table and column first, because the same column holds
 * different codes in different tables. What `codesOf` returns goes to `writeFieldValue`, which
 * turns a stored code into its label. Sums that are in no table, such as `stock`, have their names
 * here too.
 */
import { casePriorities, caseStatuses, itemDecisions } from '#core/codes/cases.ts';
import { casePartStates } from '#core/codes/parts.ts';
import { paymentMethods } from '#core/codes/payments.ts';
import { quoteStatuses } from '#core/codes/sales.ts';
import { usedDeviceStatuses } from '#core/codes/used-devices.ts';
import type { Codes } from '#core/data/codes.ts';
import { type Text, text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

/**
 * Shared by the columns that hold a price of one kind or another: `sell_price`, `asking_price` and
 * `unit_price` all read the same to the user.
 */
const price = text('Prix', 'Price', 'السعر');
const quantity = text('Quantité', 'Quantity', 'الكمية');

/** The names of the fields that people fill in, by column. Other columns would mean nothing to them. */
export const fieldNames: Readonly<Record<string, Text | undefined>> = {
  name: words.name,
  customer_name: words.customer,
  primary_phone: words.phone,
  phone: words.phone,
  city: text('Ville', 'City', 'المدينة'),
  address: text('Adresse', 'Address', 'العنوان'),
  notes: words.notes,
  status: words.status,
  state: words.status,
  priority: text('Priorité', 'Priority', 'الأولوية'),
  promised_at: text('Promis le', 'Promised', 'التاريخ الموعود'),
  intake_notes: words.notes,
  reported_problem: text('Panne signalée', 'Reported problem', 'العطل المُبلَّغ عنه'),
  brand: text('Marque', 'Brand', 'العلامة التجارية'),
  model: text('Modèle', 'Model', 'الطراز'),
  color: text('Couleur', 'Color', 'اللون'),
  serial_imei: text('IMEI / N° de série', 'IMEI / serial no.', 'IMEI / الرقم التسلسلي'),
  diagnosis: text('Panne constatée', 'Diagnosed problem', 'العطل المُشخَّص'),
  not_repairable_reason: words.reason,
  proposed_repair: text('Réparation proposée', 'Proposed repair', 'الإصلاح المقترح'),
  labor_price: text("Main d'œuvre", 'Labor', 'اليد العاملة'),
  proposed_price: text('Prix proposé', 'Proposed price', 'السعر المقترح'),
  decision: text('Réponse du client', "Customer's answer", 'رد الزبون'),
  agreed_price: text('Prix convenu', 'Agreed price', 'السعر المتفق عليه'),
  estimated_price: text('Prix estimé', 'Estimated price', 'السعر التقديري'),
  extra_fees: text('Frais supplémentaires', 'Extra fees', 'رسوم إضافية'),
  discount_amount: text('Remise', 'Discount', 'الخصم'),
  purchase_price: text("Prix d'achat", 'Purchase price', 'سعر الشراء'),
  amount: words.amount,
  owed: text('Dû à nouveau', 'Owed again', 'يصبح مستحقًا من جديد'),
  method: text('Méthode', 'Method', 'طريقة الدفع'),
  note: words.note,
  body: words.note,
  qty: quantity,
  counted_qty: quantity,
  sell_price: price,
  asking_price: price,
  unit_price: price,
  valid_until: text("Valable jusqu'au", 'Valid until', 'صالح حتى'),
  refusal_reason: words.reason,
  cancel_reason: words.reason,
  blacklist_reason: words.reason,
  internal_note: text('Note interne', 'Internal note', 'ملاحظة داخلية'),
  balance: words.stillOwed,
  total: text('Total', 'Total', 'المجموع'),
  stamp_duty_amount: text('Droit de timbre', 'Stamp duty', 'حق الطابع'),
  stock: text('En stock', 'In stock', 'في المخزون'),
  // What a customer gets back, by method.
  ...paymentMethods.labels,
  refundable: text('Remboursable', 'Refundable', 'قابل للاسترجاع'),
  credit: text('Avoir', 'Credit', 'رصيد الزبون'),
  expected_cash: text('Espèces attendues', 'Expected cash', 'النقد المتوقع'),
  counted_cash: text('Montant compté', 'Counted amount', 'المبلغ المعدود'),
};

/** Sums that are in no table are amounts of money, except for these. */
export const countedFields: readonly string[] = ['stock'];

/**
 * Wide enough for code lists with different codes to fit into one record.
 */
type FieldCodes = Codes<string, string | undefined>;

/**
 * A key with a table wins over one without. The plain `status` means the statuses of cases, and
 * also serves any table that has no entry of its own, so a new table with other statuses needs a
 * key like `quotes.status`. `state` exists only for `case_parts`; in other tables it has no codes.
 */
const fieldCodes: Readonly<Record<string, FieldCodes | undefined>> = {
  status: caseStatuses,
  'quotes.status': quoteStatuses,
  'used_devices.status': usedDeviceStatuses,
  'case_parts.state': casePartStates,
  priority: casePriorities,
  decision: itemDecisions,
  method: paymentMethods,
};

/** The codes that a column can contain, if it contains codes: `codesOf('cases', 'status')`. */
export function codesOf(table: string, field: string): FieldCodes | undefined {
  // `codesOf('quotes', 'status')` finds `quotes.status` at once. `codesOf('cases', 'status')`
  // finds no `cases.status` and falls back to `status`. With neither key the result is undefined,
  // and `writeFieldValue` then writes the value as it is.
  return fieldCodes[`${table}.${field}`] ?? fieldCodes[field];
}
