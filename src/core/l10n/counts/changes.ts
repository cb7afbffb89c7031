/*
 * Words the numbers of changes, operations, items, photos and unlock codes that are not synced
 * yet, in French, English and Arabic. Arabic fills all six plural categories: 3 takes `few`, 11
 * `many` and 100 `other`, while its forms for 0, 1 and 2 spell the number out and have no
 * `{count}`. Most texts give French and English no `zero` form; the two whose names end in
 * `OrNothing` do, for places where 0 needs words of its own.
 */
import { plural } from '../plural.ts';

/**
 * A bare phrase without a full stop that says nothing about whether the changes were sent.
 */
export const changeCount = plural(
  { one: '{count} modification', other: '{count} modifications' },
  { one: '{count} change', other: '{count} changes' },
  {
    zero: 'لا تعديلات',
    one: 'تعديل واحد',
    two: 'تعديلان',
    few: '{count} تعديلات',
    many: '{count} تعديلًا',
    other: '{count} تعديل',
  },
);

/**
 * With 0, English reads "0 changes pending", whereas Arabic has a phrase for it.
 */
export const pendingChanges = plural(
  { one: '{count} modification en attente', other: '{count} modifications en attente' },
  { one: '{count} change pending', other: '{count} changes pending' },
  {
    zero: 'لا توجد تعديلات معلّقة',
    one: 'تعديل واحد في الانتظار',
    two: 'تعديلان في الانتظار',
    few: '{count} تعديلات في الانتظار',
    many: '{count} تعديلًا في الانتظار',
    other: '{count} تعديل في الانتظار',
  },
);

/**
 * With 0, English reads "0 pending operations"; `pendingOperationsOrNothing` avoids that number.
 */
export const pendingOperationCount = plural(
  { one: '{count} opération en attente', other: '{count} opérations en attente' },
  { one: '{count} pending operation', other: '{count} pending operations' },
  {
    zero: 'لا عمليات قيد الانتظار',
    one: 'عملية واحدة قيد الانتظار',
    two: 'عمليتان قيد الانتظار',
    few: '{count} عمليات قيد الانتظار',
    many: '{count} عمليةً قيد الانتظار',
    other: '{count} عملية قيد الانتظار',
  },
);

/**
 * The `zero` forms drop the noun along with the number. The Arabic words differ from those of
 * `pendingOperationCount` throughout, so this cannot be built by spreading that text.
 */
export const pendingOperationsOrNothing = plural(
  { zero: 'Rien en attente', one: '{count} opération en attente', other: '{count} opérations en attente' },
  { zero: 'Nothing pending', one: '{count} pending operation', other: '{count} pending operations' },
  {
    zero: 'لا شيء معلّق',
    one: 'عملية معلّقة',
    two: 'عمليتان معلّقتان',
    few: '{count} عمليات معلّقة',
    many: '{count} عملية معلّقة',
    other: '{count} عملية معلّقة',
  },
);

/**
 * Whole sentences in each form, because the French verb changes with the number too: "n'a pas pu"
 * for one, "n'ont pas pu" for more.
 */
export const unsyncedItems = plural(
  {
    one: "{count} élément n'a pas pu être synchronisé.",
    other: "{count} éléments n'ont pas pu être synchronisés.",
  },
  { one: '{count} item could not be synced.', other: '{count} items could not be synced.' },
  {
    zero: 'لا توجد عناصر غير متزامنة.',
    one: 'تعذّرت مزامنة عنصر واحد.',
    two: 'تعذّرت مزامنة عنصرين.',
    few: 'تعذّرت مزامنة {count} عناصر.',
    many: 'تعذّرت مزامنة {count} عنصرًا.',
    other: 'تعذّرت مزامنة {count} عنصر.',
  },
);

/**
 * The Arabic verb is feminine in `few` and masculine in the other counted forms, so the sentence
 * cannot be split into a count and a fixed ending.
 */
export const unsyncedChangesLost = plural(
  {
    one: '{count} modification non synchronisée sera perdue.',
    other: '{count} modifications non synchronisées seront perdues.',
  },
  { one: '{count} unsynced change will be lost.', other: '{count} unsynced changes will be lost.' },
  {
    zero: 'لن تُفقد أي تعديلات.',
    one: 'سيُفقد تعديل واحد غير متزامن.',
    two: 'سيُفقد تعديلان غير متزامنين.',
    few: 'ستُفقد {count} تعديلات غير متزامنة.',
    many: 'سيُفقد {count} تعديلًا غير متزامن.',
    other: 'سيُفقد {count} تعديل غير متزامن.',
  },
);

/**
 * With 0 this reassures instead of warning, in all three languages. `unsyncedChangesLost` does so
 * only in Arabic; its English would read "0 unsynced changes will be lost."
 */
export const unsyncedChangesLostOrNothing = plural(
  {
    zero: 'Aucune modification en attente : rien ne sera perdu.',
    one: '{count} modification non synchronisée sera perdue.',
    other: '{count} modifications non synchronisées seront perdues.',
  },
  {
    zero: 'No pending change: nothing will be lost.',
    one: '{count} unsynced change will be lost.',
    other: '{count} unsynced changes will be lost.',
  },
  {
    zero: 'لا توجد تعديلات معلّقة: لن يضيع شيء.',
    one: 'سيضيع تعديل واحد غير مُزامَن.',
    two: 'سيضيع تعديلان غير مُزامَنين.',
    few: 'ستضيع {count} تعديلات غير مُزامَنة.',
    many: 'سيضيع {count} تعديلًا غير مُزامَن.',
    other: 'سيضيع {count} تعديل غير مُزامَن.',
  },
);

/**
 * The Arabic verb for "sent" takes a dual ending in `two`, to agree with two photos.
 */
export const unsentPhotosLost = plural(
  {
    one: '{count} photo pas encore envoyée sera perdue.',
    other: '{count} photos pas encore envoyées seront perdues.',
  },
  {
    one: '{count} photo not yet uploaded will be lost.',
    other: '{count} photos not yet uploaded will be lost.',
  },
  {
    zero: 'لن تضيع أي صورة.',
    one: 'ستضيع صورة واحدة لم تُرسَل بعد.',
    two: 'ستضيع صورتان لم تُرسَلا بعد.',
    few: 'ستضيع {count} صور لم تُرسَل بعد.',
    many: 'ستضيع {count} صورة لم تُرسَل بعد.',
    other: 'ستضيع {count} صورة لم تُرسَل بعد.',
  },
);

/**
 * Unlike the photos above, codes are masculine in Arabic, so the verb is feminine only in `few`.
 * Copying forms from one text to the other would break the agreement.
 */
export const unsentCodesLost = plural(
  {
    one: '{count} code de déverrouillage pas encore envoyé sera perdu.',
    other: '{count} codes de déverrouillage pas encore envoyés seront perdus.',
  },
  {
    one: '{count} unlock code not yet sent will be lost.',
    other: '{count} unlock codes not yet sent will be lost.',
  },
  {
    zero: 'لن يضيع أي رمز لفتح القفل.',
    one: 'سيضيع رمز واحد لفتح القفل لم يُرسَل بعد.',
    two: 'سيضيع رمزان لفتح القفل لم يُرسَلا بعد.',
    few: 'ستضيع {count} رموز لفتح القفل لم تُرسَل بعد.',
    many: 'سيضيع {count} رمزًا لفتح القفل لم يُرسَل بعد.',
    other: 'سيضيع {count} رمز لفتح القفل لم يُرسَل بعد.',
  },
);
