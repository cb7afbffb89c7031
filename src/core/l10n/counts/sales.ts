import { plural } from '../plural.ts';

/** Beside how many sales there are. */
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
