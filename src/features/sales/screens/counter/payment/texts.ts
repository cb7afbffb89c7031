/*
 * Holds the words of the payment part of the counter, and one explanation for each issue that can
 * block a sale. The record of issues is typed by the issue kinds, so a new kind without a text
 * fails the type check. `empty` is left out there, and `CashIn` skips it before looking up a text.
 * `CashIn` passes the highest discount as `most` with each issue, whether or not the text has a
 * place for it.
 */
import { type Text, text } from '#core/l10n/text.ts';
import { invalidAmount } from '#core/ui/fields/field-errors.ts';
import { discountTooHigh } from '#core/ui/form/checks.ts';
import type { CartIssueKind } from '../../../data/cart/cart-issues.ts';

/**
 * Names the group of payment buttons for screen readers and also describes F8 in the shortcut bar.
 */
export const howItIsPaid = text('Paiement', 'Payment', 'الدفع');
export const onCredit = text('À crédit', 'On credit', 'بالآجل');
/**
 * What the customer hands over in cash, which may be more than the cash due; the difference is the
 * change.
 */
export const cashReceived = text('Montant remis', 'Amount handed over', 'المبلغ المسلَّم');
export const change = text('À rendre', 'Change due', 'الباقي للزبون');
/**
 * Appears next to `left`, and both take amounts that are already formatted as money.
 */
export const paid = text('Payé {amount}', 'Paid {amount}', 'مدفوع {amount}');
export const left = text('Reste {amount}', 'Left {amount}', 'المتبقي {amount}');
/**
 * The amount is what is collected now, so with a partial payment on credit it is lower than the
 * total.
 */
export const cashIn = text('Encaisser {amount}', 'Cash in {amount}', 'تحصيل {amount}');
/**
 * Replaces `cashIn` when nothing is paid now. Its amount is the full total.
 */
export const sellOnCredit = text(
  'Vendre à crédit · {amount}',
  'Sell on credit · {amount}',
  'بيع بالآجل · {amount}',
);

/** An empty cart needs no words. */
export const issueTexts: Readonly<Record<Exclude<CartIssueKind, 'empty'>, Text>> = {
  tierLocked: text(
    'Tarif B ou C sans la permission requise.',
    'Tier B or C without the required permission.',
    'التسعيرة B أو C دون الصلاحية المطلوبة.',
  ),
  priceRequired: text(
    'Saisissez le prix des pièces à prix libre.',
    'Enter the price of the open-price parts.',
    'أدخل سعر القطع ذات السعر الحرّ.',
  ),
  overrideNotAllowed: text(
    'Un prix modifié demande la permission « Appliquer des remises ».',
    'A changed price needs the “Apply discounts” permission.',
    'تعديل السعر يتطلب صلاحية «تطبيق الخصومات».',
  ),
  outOfStock: text(
    'Stock insuffisant pour une ligne et la vente sous zéro est désactivée.',
    'Not enough stock for a line and selling below zero is turned off.',
    'مخزون غير كافٍ لأحد الأسطر والبيع تحت الصفر معطّل.',
  ),
  discountInvalid: text('Remise invalide.', 'Invalid discount.', 'خصم غير صالح.'),
  discountNotAllowed: text(
    'La remise demande la permission « Appliquer des remises ».',
    'The discount needs the “Apply discounts” permission.',
    'الخصم يتطلب صلاحية «تطبيق الخصومات».',
  ),
  discountTooHigh,
  amountUnreadable: invalidAmount,
  overpaid: text(
    'Le montant payé dépasse le total.',
    'The amount paid is above the total.',
    'المبلغ المدفوع يتجاوز المجموع.',
  ),
  unpaid: text(
    'Choisissez un mode de paiement pour le reste.',
    'Pick a payment method for what is left.',
    'اختر طريقة دفع للمتبقي.',
  ),
  creditNotAllowed: text(
    'La vente à crédit demande la permission « Vendre à crédit ».',
    'A sale on credit needs the “Sell on credit” permission.',
    'البيع بالآجل يتطلب صلاحية «البيع بالآجل».',
  ),
  creditNeedsCustomer: text(
    'Une vente à crédit demande un client.',
    'A sale on credit needs a customer.',
    'البيع بالآجل يتطلب زبونًا.',
  ),
  cashReceivedTooLow: text(
    'Le montant remis est inférieur aux espèces dues.',
    'The amount handed over is below the cash due.',
    'المبلغ المسلَّم أقل من النقد المستحق.',
  ),
};
