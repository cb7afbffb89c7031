/*
 * Words row counts for an import, its preview and a filtered list. The first two entries use the
 * placeholder {n} and `rowsFound` uses {count}, so a value must be passed under the name that its
 * entry uses.
 */
import { plural } from '../plural.ts';

/**
 * At zero the Arabic is a statement, "no valid rows to import", and no longer an action.
 */
export const importValidRows = plural(
  { one: 'Importer {n} ligne valide', other: 'Importer {n} lignes valides' },
  { one: 'Import {n} valid row', other: 'Import {n} valid rows' },
  {
    zero: 'لا توجد أسطر صالحة للاستيراد',
    one: 'استيراد سطر صالح واحد',
    two: 'استيراد سطرين صالحين',
    few: 'استيراد {n} أسطر صالحة',
    many: 'استيراد {n} سطرًا صالحًا',
    other: 'استيراد {n} سطر صالح',
  },
);

/**
 * Putting the number in brackets spares Arabic its separate forms.
 */
export const firstRows = plural(
  { one: 'Aperçu de la première ligne', other: 'Aperçu des {n} premières lignes' },
  { one: 'Preview of the first row', other: 'Preview of the first {n} rows' },
  { one: 'معاينة السطر الأول', other: 'معاينة الأسطر الأولى ({n})' },
);

/** How many rows of a list pass its search and filters. */
export const rowsFound = plural(
  { one: '{count} résultat', other: '{count} résultats' },
  { one: '{count} result', other: '{count} results' },
  {
    zero: 'لا توجد نتائج',
    one: 'نتيجة واحدة',
    two: 'نتيجتان',
    few: '{count} نتائج',
    many: '{count} نتيجة',
    other: '{count} نتيجة',
  },
);
