/*
 * Holds the wording of the active repairs screens, each text in French, English and Arabic, in
 * that order. The order of the arguments decides which language gets which words, so a swapped
 * pair would show up as the wrong language and not as an error.
 */
import { text } from '#core/l10n/text.ts';
import { urgent } from '../../texts.ts';

export const layout = text('Affichage', 'Layout', 'العرض');
export const layouts = {
  list: text('Tableau', 'Table', 'جدول'),
  board: text('Kanban', 'Kanban', 'كانبان'),
};
export const grouping = text('Regrouper', 'Group', 'تجميع');
export const groupings = {
  none: text('Aucun regroupement', 'No grouping', 'بدون تجميع'),
  technician: text('Par technicien', 'By technician', 'حسب التقني'),
  priority: text('Par priorité', 'By priority', 'حسب الأولوية'),
};
export const board = text('Tableau kanban des réparations', 'Repairs kanban board', 'لوحة كانبان للإصلاحات');
export const unassigned = text('Non assigné', 'Unassigned', 'غير مُسند');

export const searchHint = text(
  'Nom, téléphone, référence, IMEI…',
  'Name, phone, reference, IMEI…',
  'الاسم، الهاتف، المرجع، IMEI…',
);
export const views = text('Vues', 'Views', 'طرق العرض');
/**
 * `urgent` is the text that the badge on a repair's page uses too, so a change to it shows in both
 * places.
 */
export const viewNames = {
  mine: text('Mes réparations', 'My repairs', 'إصلاحاتي'),
  overdue: text('En retard', 'Overdue', 'المتأخرة'),
  balance: text('Avec solde', 'With balance', 'عليها مبلغ متبقٍّ'),
  urgent,
  uncollected: text('Non récupérés', 'Uncollected', 'غير المستلمة'),
};

/**
 * Replaces the usual label of the move action in the menu of a row.
 */
export const moveTo = text('Déplacer vers…', 'Move to…', 'نقل إلى…');
export const quickView = text('Aperçu', 'Quick view', 'نظرة سريعة');
