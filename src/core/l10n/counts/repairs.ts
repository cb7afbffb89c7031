/*
 * Words numbers of repairs, reopenings, devices and photos in three languages. Some entries are
 * complete phrases and others leave the noun to their surroundings, so they cannot be swapped
 * freely. Two also take a second value, {status} or {detail}, which has to be passed with the
 * count.
 */
import { plural } from '../plural.ts';

/**
 * The Unicode plural rules for Arabic class 3 to 10 as few, 11 to 99 as many and 100 to 102 as
 * other.
 */
export const repairCount = plural(
  { one: '{count} réparation', other: '{count} réparations' },
  { one: '{count} repair', other: '{count} repairs' },
  {
    zero: 'لا إصلاحات',
    one: 'إصلاح واحد',
    two: 'إصلاحان',
    few: '{count} إصلاحات',
    many: '{count} إصلاحًا',
    other: '{count} إصلاح',
  },
);

/**
 * The Arabic adjective changes along with the noun: singular, dual, then feminine for 3 to 10.
 */
export const repairsInProgress = plural(
  {
    zero: 'Aucune réparation en cours',
    one: '{count} réparation en cours',
    other: '{count} réparations en cours',
  },
  { zero: 'No repairs in progress', one: '{count} repair in progress', other: '{count} repairs in progress' },
  {
    zero: 'لا إصلاحات جارية',
    one: 'إصلاح واحد جارٍ',
    two: 'إصلاحان جاريان',
    few: '{count} إصلاحات جارية',
    many: '{count} إصلاحًا جاريًا',
    other: '{count} إصلاح جارٍ',
  },
);

/**
 * French and English leave out the noun. The French is feminine, for "réparation".
 */
export const repairsSelected = plural(
  { one: '{count} sélectionnée', other: '{count} sélectionnées' },
  { one: '{count} selected', other: '{count} selected' },
  {
    zero: 'لا شيء',
    one: 'إصلاح واحد محدد',
    two: 'إصلاحان محددان',
    few: '{count} إصلاحات محددة',
    many: '{count} إصلاحًا محددًا',
    other: '{count} إصلاح محدد',
  },
);

/**
 * French puts a space before the colon, which is why the punctuation is part of each translation.
 */
export const statusRepairCount = plural(
  {
    zero: '{status} : aucune réparation',
    one: '{status} : {count} réparation',
    other: '{status} : {count} réparations',
  },
  { zero: '{status}: no repairs', one: '{status}: {count} repair', other: '{status}: {count} repairs' },
  {
    zero: '{status}: لا توجد إصلاحات',
    one: '{status}: إصلاح واحد',
    two: '{status}: إصلاحان',
    few: '{status}: {count} إصلاحات',
    many: '{status}: {count} إصلاحًا',
    other: '{status}: {count} إصلاح',
  },
);

/**
 * The Arabic dual drops its final ن before the noun that follows.
 */
export const reopeningCount = plural(
  { one: '{count} réouverture', other: '{count} réouvertures' },
  { one: '{count} reopening', other: '{count} reopenings' },
  {
    zero: 'لا إعادة فتح',
    one: 'إعادة فتح واحدة',
    two: 'إعادتا فتح',
    few: '{count} إعادات فتح',
    many: '{count} إعادة فتح',
    other: '{count} إعادة فتح',
  },
);

/**
 * At zero French and English say only "Aucun" and "None", so the surroundings must tell what is
 * counted.
 */
export const deviceCount = plural(
  { zero: 'Aucun', one: '{count} appareil', other: '{count} appareils' },
  { zero: 'None', one: '{count} device', other: '{count} devices' },
  {
    zero: 'لا جهاز',
    one: 'جهاز واحد',
    two: 'جهازان',
    few: '{count} أجهزة',
    many: '{count} جهازًا',
    other: '{count} جهاز',
  },
);

/**
 * {detail} stands in each form, so it is kept when Arabic spells out the number.
 */
export const deviceCountWithDetail = plural(
  { one: '{count} appareil · {detail}', other: '{count} appareils · {detail}' },
  { one: '{count} device · {detail}', other: '{count} devices · {detail}' },
  {
    zero: 'لا أجهزة · {detail}',
    one: 'جهاز واحد · {detail}',
    two: 'جهازان · {detail}',
    few: '{count} أجهزة · {detail}',
    many: '{count} جهازًا · {detail}',
    other: '{count} جهاز · {detail}',
  },
);

/**
 * One photo shows no number: 1 gives "Photo", 4 gives "Photos (4)".
 */
export const photoCount = plural(
  { one: 'Photo', other: 'Photos ({count})' },
  { one: 'Photo', other: 'Photos ({count})' },
  {
    zero: 'الصور',
    one: 'صورة',
    two: 'صورتان',
    few: 'الصور ({count})',
    many: 'الصور ({count})',
    other: 'الصور ({count})',
  },
);
