/*
 * Words the number of sales and, as an addition beside it, the number of voided ones.
 */
import { plural } from '../plural.ts';

/**
 * Arabic uses the plural مبيعات for 3 to 10, and the singular بيع again from 11 on.
 */
export const saleCount = plural(
  { one: '{count} vente', other: '{count} ventes' },
  { one: '{count} sale', other: '{count} sales' },
  {
    zero: 'لا مبيعات',
    one: 'بيع واحد',
    two: 'بيعان',
    few: '{count} مبيعات',
    many: '{count} بيعًا',
    other: '{count} بيع',
  },
);

/** Shown next to the number of sales. */
export const voidedBesides = plural(
  { one: '+ {count} annulée', other: '+ {count} annulées' },
  { one: '+ {count} voided', other: '+ {count} voided' },
  {
    zero: 'لا مبيعات ملغاة',
    one: '+ بيع ملغى واحد',
    two: '+ بيعان ملغيان',
    few: '+ {count} مبيعات ملغاة',
    many: '+ {count} بيعًا ملغى',
    other: '+ {count} بيع ملغى',
  },
);
