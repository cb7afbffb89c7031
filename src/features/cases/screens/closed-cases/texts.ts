/*
 * Holds the words of the screen with closed repairs, in French, English and Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export const title = text('Historique', 'History', 'السجل');
export const searchHint = text('Nom ou téléphone…', 'Name or phone…', 'الاسم أو الهاتف…');
export const noRepairs = text('Aucune réparation clôturée', 'No closed repairs', 'لا توجد إصلاحات مغلقة');
/**
 * Stands below `noRepairs` when the list is empty.
 */
export const whatIsHere = text(
  'Les réparations livrées, rendues ou annulées apparaissent ici.',
  'Delivered, returned and cancelled repairs appear here.',
  'تظهر هنا الإصلاحات المسلَّمة أو المُعادة أو الملغاة.',
);
