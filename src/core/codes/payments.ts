/*
 * Declares the stored codes for payments and expenses, and sorts the payment methods by where they
 * are paid. `kindOf` must name a kind for each method, so a new method does not compile until it
 * has one. Both `counterMethods` and `isOnlineMethod` take their answer from that table.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/**
 * The order matters: `counterMethods` filters this list and keeps its order, so moving a method
 * paid by hand changes its number key. Now cash is 1, card_tpe 2, ccp_baridimob 3, bank_transfer 4
 * and cheque 5.
 */
export const paymentMethods = codes({
  cash: text('Espèces', 'Cash', 'نقدًا'),
  card_tpe: text('Carte / TPE', 'Card / POS', 'بطاقة / TPE'),
  ccp_baridimob: text('CCP / BaridiMob', 'CCP / BaridiMob', 'CCP / بريدي موب'),
  bank_transfer: text('Virement', 'Bank transfer', 'تحويل بنكي'),
  cheque: text('Chèque', 'Cheque', 'شيك'),
  chargily: text('Chargily', 'Chargily', 'Chargily'),
  stripe: text('Stripe', 'Stripe', 'Stripe'),
  paypal: text('PayPal', 'PayPal', 'PayPal'),
  customer_credit: text('Avoir client', 'Customer credit', 'رصيد الزبون'),
});

export type PaymentMethod = CodeOf<typeof paymentMethods>;

/** Where each is paid: by hand at the counter, online without the staff, or from the customer's credit. */
const kindOf: Readonly<Record<PaymentMethod, 'hand' | 'online' | 'credit'>> = {
  cash: 'hand',
  card_tpe: 'hand',
  ccp_baridimob: 'hand',
  bank_transfer: 'hand',
  cheque: 'hand',
  chargily: 'online',
  stripe: 'online',
  paypal: 'online',
  customer_credit: 'credit',
};

/** What customers can pay with at the counter and when they bring a repair, in the order of the number keys: 1 is cash. */
export const counterMethods = paymentMethods.all.filter((method) => kindOf[method] === 'hand');

/**
 * False for null as well as for the methods paid by hand or from credit: 'stripe' gives true,
 * 'customer_credit' false.
 */
export function isOnlineMethod(method: PaymentMethod | null): boolean {
  // The null check comes first because null is no key of `kindOf`.
  return method !== null && kindOf[method] === 'online';
}

/**
 * An unknown type reads as `partial`, so code that must notice one asks `has` first.
 */
export const paymentTypes = codes(
  {
    deposit: text('Acompte', 'Deposit', 'عربون'),
    partial: text('Partiel', 'Partial', 'دفعة جزئية'),
    final: text('Solde', 'Final', 'تسوية الرصيد'),
    refund: text('Remboursement', 'Refund', 'استرجاع'),
    write_off: text('Abandon de créance', 'Write-off', 'شطب الدين'),
    reversal: text('Annulation', 'Reversal', 'إلغاء دفعة'),
  },
  'partial',
);

export type PaymentType = CodeOf<typeof paymentTypes>;

/**
 * Pickers follow the order of the keys, which puts `used_device_purchase` after `other`. An
 * unknown category reads as `other`.
 */
export const expenseCategories = codes(
  {
    rent: text('Loyer', 'Rent', 'الإيجار'),
    electricity: text('Électricité', 'Electricity', 'الكهرباء'),
    parts_purchase: text('Achat de pièces', 'Parts purchase', 'شراء قطع الغيار'),
    transport: text('Transport', 'Transport', 'النقل'),
    salaries: text('Salaires', 'Salaries', 'الرواتب'),
    other: text('Autre', 'Other', 'أخرى'),
    used_device_purchase: text("Rachat d'appareil d'occasion", 'Used device purchase', 'شراء جهاز مستعمل'),
  },
  'other',
);

export type ExpenseCategory = CodeOf<typeof expenseCategories>;
