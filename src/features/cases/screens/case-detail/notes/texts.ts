/*
 * Holds the texts for writing, listing, pinning and deleting notes, each in French, English and
 * Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export const newNote = text('Nouvelle note', 'New note', 'ملاحظة جديدة');
export const whoSees = text(
  "Note interne (visible par l'équipe)",
  'Internal note (visible to the team)',
  'ملاحظة داخلية (يراها الفريق)',
);
export const howToMention = text(
  'Tapez @ pour mentionner un collègue.',
  'Type @ to mention a colleague.',
  'اكتب @ لذكر زميل.',
);
export const colleagues = text('Collègues à mentionner', 'Colleagues to mention', 'الزملاء المقترحون للذكر');
export const addNote = text('Ajouter une note', 'Add a note', 'إضافة ملاحظة');
/**
 * Also shown when pinning or unpinning fails, so the wording must fit more than a new note.
 */
export const notSaved = text(
  "La note n'a pas pu être enregistrée.",
  'The note could not be saved.',
  'تعذّر حفظ الملاحظة.',
);

export const notLoaded = text(
  'Impossible de charger les notes.',
  'Notes could not be loaded.',
  'تعذّر تحميل الملاحظات.',
);
export const noNotes = text(
  'Aucune note pour cette réparation.',
  'No notes on this repair yet.',
  'لا توجد ملاحظات لهذا الإصلاح.',
);
/**
 * Stands in for the author where a note has no author name.
 */
export const team = text('Équipe', 'Team', 'الفريق');
export const edited = text('Modifiée', 'Edited', 'معدّلة');
export const pinned = text('Épinglée', 'Pinned', 'مثبّتة');
/**
 * This and the next text name what a press will do, while the one above names the state the note
 * is in.
 */
export const pin = text('Épingler', 'Pin', 'تثبيت');
export const unpin = text('Désépingler', 'Unpin', 'إلغاء التثبيت');

/**
 * The label is used twice, on the row's button and on the button that confirms. The title and
 * message form the question between them.
 */
export const deletion = {
  label: text('Supprimer la note', 'Delete note', 'حذف الملاحظة'),
  title: text('Supprimer cette note ?', 'Delete this note?', 'حذف هذه الملاحظة؟'),
  message: text(
    "La note sera supprimée pour toute l'équipe.",
    'The note will be deleted for the whole team.',
    'ستُحذف الملاحظة لدى كل الفريق.',
  ),
  failed: text("La note n'a pas pu être supprimée.", 'The note could not be deleted.', 'تعذّر حذف الملاحظة.'),
};
