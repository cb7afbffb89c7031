/*
 * Words numbers of parts for labels and for confirmations of stock movements. Whole phrases are
 * stored for each form, because the noun, adjective and participle change with the number.
 * `supplierReturnRecorded` also needs a {supplier} value beside the count.
 */
import { plural } from '../plural.ts';

/**
 * In Arabic 5 takes the plural قطع, while 11 goes back to the singular قطعة.
 */
export const partCount = plural(
  { zero: 'Aucune pièce', one: '{count} pièce', other: '{count} pièces' },
  { zero: 'No parts', one: '{count} part', other: '{count} parts' },
  {
    zero: 'لا توجد قطع',
    one: 'قطعة واحدة',
    two: 'قطعتان',
    few: '{count} قطع',
    many: '{count} قطعة',
    other: '{count} قطعة',
  },
);

/**
 * The French is feminine to agree with "pièce", which is left unsaid.
 */
export const reservedCount = plural(
  { one: '{count} réservée', other: '{count} réservées' },
  { one: '{count} reserved', other: '{count} reserved' },
  {
    zero: 'لا شيء محجوز',
    one: 'قطعة واحدة محجوزة',
    two: 'قطعتان محجوزتان',
    few: '{count} محجوزة',
    many: '{count} محجوزة',
    other: '{count} محجوزة',
  },
);

/**
 * With nothing to add the label is the bare verb, so 0 gives "Add" and 3 gives "Add 3 parts".
 */
export const addPartsLabel = plural(
  { zero: 'Ajouter', one: 'Ajouter {count} pièce', other: 'Ajouter {count} pièces' },
  { zero: 'Add', one: 'Add {count} part', other: 'Add {count} parts' },
  {
    zero: 'إضافة',
    one: 'إضافة قطعة واحدة',
    two: 'إضافة قطعتين',
    few: 'إضافة {count} قطع',
    many: 'إضافة {count} قطعة',
    other: 'إضافة {count} قطعة',
  },
);

/**
 * The Arabic for zero says that no entry was recorded.
 */
export const stockInRecorded = plural(
  { one: 'Entrée enregistrée pour {count} pièce.', other: 'Entrée enregistrée pour {count} pièces.' },
  { one: 'Stock in recorded for {count} part.', other: 'Stock in recorded for {count} parts.' },
  {
    zero: 'لم يُسجّل أي إدخال.',
    one: 'سُجّل الإدخال لقطعة واحدة.',
    two: 'سُجّل الإدخال لقطعتين.',
    few: 'سُجّل الإدخال لـ {count} قطع.',
    many: 'سُجّل الإدخال لـ {count} قطعة.',
    other: 'سُجّل الإدخال لـ {count} قطعة.',
  },
);

/**
 * Each form names {supplier}, even the Arabic ones that spell the number out. In French both
 * "pièce" and "rendue" take the plural.
 */
export const supplierReturnRecorded = plural(
  {
    one: 'Retour enregistré : {count} pièce rendue à {supplier}.',
    other: 'Retour enregistré : {count} pièces rendues à {supplier}.',
  },
  {
    one: 'Return recorded: {count} part sent back to {supplier}.',
    other: 'Return recorded: {count} parts sent back to {supplier}.',
  },
  {
    zero: 'تم تسجيل الإرجاع: لا قطع إلى {supplier}.',
    one: 'تم تسجيل الإرجاع: قطعة واحدة إلى {supplier}.',
    two: 'تم تسجيل الإرجاع: قطعتان إلى {supplier}.',
    few: 'تم تسجيل الإرجاع: {count} قطع إلى {supplier}.',
    many: 'تم تسجيل الإرجاع: {count} قطعة إلى {supplier}.',
    other: 'تم تسجيل الإرجاع: {count} قطعة إلى {supplier}.',
  },
);
