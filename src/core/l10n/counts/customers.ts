/*
 * Words what is shown about customers: how many there are, their debts, repairs and credit, and
 * what a merge moves to the one who is kept. Some texts are built from others by spreading them
 * and replacing single forms, so a change to `customerCount` or `repairCount` also shows in the
 * texts derived from it. The merge sentence takes phrases that are already counted and translated.
 */
import { type Plural, plural } from '../plural.ts';
import { text } from '../text.ts';
import { repairCount } from './repairs.ts';

export const customerCount = plural(
  { one: '{count} client', other: '{count} clients' },
  { one: '{count} customer', other: '{count} customers' },
  {
    zero: 'لا زبائن',
    one: 'زبون واحد',
    two: 'زبونان',
    few: '{count} زبائن',
    many: '{count} زبونًا',
    other: '{count} زبون',
  },
);

/**
 * The inner spreads keep `one` and `other`, which a plain `fr` or `en` object would replace.
 * Arabic needs no addition, as `customerCount` already has its `zero`.
 */
export const customerCountOrNone: Plural = {
  ...customerCount,
  fr: { ...customerCount.fr, zero: 'Aucun client' },
  en: { ...customerCount.en, zero: 'No customers' },
};

/**
 * French and English leave out the noun and start in lower case, so they need a text beside them
 * that names the customers. The Arabic forms from `one` on name them.
 */
export const customersWithDebt = plural(
  { zero: 'aucun avec dette', one: '{count} avec dette', other: '{count} avec dette' },
  { zero: 'none with debt', one: '{count} with debt', other: '{count} with debt' },
  {
    zero: 'لا أحد مدين',
    one: 'زبون واحد مدين',
    two: 'زبونان مدينان',
    few: '{count} زبائن مدينين',
    many: '{count} زبونًا مدينًا',
    other: '{count} زبون مدين',
  },
);

/**
 * Needs `date` besides the count. The Arabic `zero` form leaves it out, as there is no last repair
 * to date.
 */
export const knownCustomerSummary = plural(
  {
    one: 'Client connu · {count} réparation · dernière le {date}',
    other: 'Client connu · {count} réparations · dernière le {date}',
  },
  {
    one: 'Known customer · {count} repair · last on {date}',
    other: 'Known customer · {count} repairs · last on {date}',
  },
  {
    zero: 'زبون معروف · لا إصلاحات سابقة',
    one: 'زبون معروف · إصلاح واحد · آخرها في {date}',
    two: 'زبون معروف · إصلاحان · آخرهما في {date}',
    few: 'زبون معروف · {count} إصلاحات · آخرها في {date}',
    many: 'زبون معروف · {count} إصلاحًا · آخرها في {date}',
    other: 'زبون معروف · {count} إصلاح · آخرها في {date}',
  },
);

/**
 * `{case}` and `{status}` occur once whatever the count, so with 3 repairs the text still names a
 * single one.
 */
export const repairsInProgressOf = plural(
  {
    one: '{count} réparation en cours : {case} ({status})',
    other: '{count} réparations en cours : {case} ({status})',
  },
  {
    one: '{count} repair in progress: {case} ({status})',
    other: '{count} repairs in progress: {case} ({status})',
  },
  {
    zero: 'لا توجد إصلاحات جارية',
    one: 'إصلاح واحد جارٍ: {case} ({status})',
    two: 'إصلاحان جاريان: {case} ({status})',
    few: '{count} إصلاحات جارية: {case} ({status})',
    many: '{count} إصلاحًا جاريًا: {case} ({status})',
    other: '{count} إصلاح جارٍ: {case} ({status})',
  },
);

/**
 * With 0, Arabic shows the badge without a number, while English would read "0 repairs".
 */
export const loyalCustomerBadge = plural(
  { one: 'Client fidèle · {count} réparation', other: 'Client fidèle · {count} réparations' },
  { one: 'Loyal customer · {count} repair', other: 'Loyal customer · {count} repairs' },
  {
    zero: 'زبون وفيّ',
    one: 'زبون وفيّ · إصلاح واحد',
    two: 'زبون وفيّ · إصلاحان',
    few: 'زبون وفيّ · {count} إصلاحات',
    many: 'زبون وفيّ · {count} إصلاحًا',
    other: 'زبون وفيّ · {count} إصلاح',
  },
);

/** What a merge brings to the customer who stays: `t(mergeAttachSummary, { repairs: t(repairsToAttach, …), payments: … })`. */
export const mergeAttachSummary = text(
  '{repairs} et {payments} seront rattachés au client conservé.',
  '{repairs} and {payments} will be attached to the kept customer.',
  'يُربط بالزبون المُحتفَظ به: {repairs} و{payments}.',
);

/**
 * Only the Arabic dual differs from `repairCount`: inside the merge sentence it takes the ending
 * -ayn in place of -ān.
 */
export const repairsToAttach: Plural = {
  ...repairCount,
  ar: { ...repairCount.ar, two: 'إصلاحين' },
};

/**
 * The Arabic `two` has the same ending as in `repairsToAttach`, so this form suits the merge
 * sentence rather than a label that stands alone.
 */
export const paymentsToAttach = plural(
  { one: '{count} paiement', other: '{count} paiements' },
  { one: '{count} payment', other: '{count} payments' },
  {
    zero: 'لا دفعات',
    one: 'دفعة واحدة',
    two: 'دفعتين',
    few: '{count} دفعات',
    many: '{count} دفعةً',
    other: '{count} دفعة',
  },
);

/** What the shop owes a customer; `amount` is formatted. */
export const creditAmount = text('Avoir {amount}', 'Credit {amount}', 'له رصيد {amount}');

/**
 * No plural is needed, as no word here changes with a number: 2 and 9 give "2 open / 9".
 */
export const repairsOpenAndAll = text('{open} en cours / {all}', '{open} open / {all}', '{open} جارٍ / {all}');
