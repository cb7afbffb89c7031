/*
 * Holds the words of the dashboard, each in French, English and Arabic in that order. The sections
 * look them up with the t function of useText, which picks the language when they render. Some
 * serve in several places, such as a section title that is also the title of a dialog, so a change
 * of wording can show in more than one.
 */
import { today } from '#core/l10n/messages.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { DashboardRange } from '../../data/dashboard/dashboard-period.ts';

export const dashboard = text('Tableau de bord', 'Dashboard', 'لوحة التحكم');
/**
 * Shown by FigureFailed above the retry button, whichever figure failed.
 */
export const loadFailed = text(
  "Le tableau de bord n'a pas pu être chargé.",
  'The dashboard could not be loaded.',
  'تعذّر تحميل لوحة التحكم.',
);
export const period = text('Période', 'Period', 'الفترة');
/**
 * Title of the period section for any range other than today; for today it uses the shared word
 * instead.
 */
export const overPeriod = text('Sur la période', 'Over the period', 'خلال الفترة');
/**
 * This and the other texts for today replace their plain forms when the range is today. Change
 * both forms of a pair together.
 */
export const receivedToday = text("Reçus aujourd'hui", 'Received today', 'الواردة اليوم');
export const received = text('Reçus', 'Received', 'الواردة');
export const deliveredToday = text("Livrés aujourd'hui", 'Delivered today', 'المسلَّمة اليوم');
export const delivered = text('Livrés', 'Delivered', 'المسلّمة');
export const collectedToday = text("Encaissé aujourd'hui", 'Collected today', 'المحصَّل اليوم');
export const collected = text('Encaissé', 'Collected', 'المحصّل');
export const byMethod = text(
  'Encaissé par mode de paiement',
  'Collected by payment method',
  'المحصّل حسب طريقة الدفع',
);
export const revenue = text("Chiffre d'affaires", 'Revenue', 'رقم الأعمال');
/**
 * Shown only if no day has a margin either, so a period with a margin but no payments gets the
 * chart or the rows.
 */
export const nothingCollected = text(
  'Aucun encaissement sur la période.',
  'Nothing collected over the period.',
  'لا يوجد تحصيل خلال الفترة.',
);
export const byDay = text(
  'Encaissé et marge des réparations par jour',
  'Collected and repair margin per day',
  'المحصّل وهامش الإصلاحات حسب اليوم',
);
export const showData = text('Voir les données', 'Show the data', 'عرض البيانات');
/**
 * Names the second series of the chart and also stands before the amount in the rows, so it must
 * read well in front of a number.
 */
export const margin = text('Marge des réparations', 'Repair margin', 'هامش الإصلاحات');
export const lowStock = text('Stock bas', 'Low stock', 'مخزون منخفض');
export const noLowStock = text(
  "Aucune pièce n'est sous son seuil d'alerte.",
  'No part is below its alert threshold.',
  'لا توجد قطعة تحت حد التنبيه.',
);
export const sync = text('Synchronisation', 'Sync', 'المزامنة');
export const repairsByStatus = text('Réparations par statut', 'Repairs by status', 'الإصلاحات حسب الحالة');
export const toDo = text('À traiter', 'To do', 'للمعالجة');
export const nothingToDo = text(
  'Rien à traiter pour le moment.',
  'Nothing to do right now.',
  'لا شيء للمعالجة حاليًا.',
);
/**
 * This and the next two name the chips of the to-do section and title the dialog with the full
 * list.
 */
export const toCall = text('À appeler', 'To call', 'للاتصال بهم');
export const overdue = text('En retard', 'Overdue', 'متأخرة');
export const uncollected = text('Non récupérés', 'Uncollected', 'لم تُستلم');
/**
 * Title of the section and of the dialog for all customers. It also titles the dialog of a debtor
 * who has no name.
 */
export const unpaid = text('Impayés', 'Unpaid balances', 'المبالغ غير المسددة');
export const noUnpaid = text('Aucun impayé.', 'No unpaid balance.', 'لا توجد ديون.');
export const salesOnCredit = text('Ventes à crédit', 'Sales on credit', 'مبيعات بالآجل');
export const totalDue = text('Total dû', 'Total due', 'إجمالي المستحق');
/**
 * Stands beside the number of customers in the row with the total due.
 */
export const withOpenRepairs = text(
  'Réparations en cours comprises',
  'Including repairs in progress',
  'بما فيها الإصلاحات الجارية',
);
export const workload = text('Charge techniciens', 'Technician workload', 'عبء عمل التقنيين');
export const noWork = text('Aucune réparation en cours.', 'No repair in progress.', 'لا توجد إصلاحات جارية.');
export const unassigned = text('Non assigné', 'Unassigned', 'غير مُسنَد');
/**
 * The placeholder must be spelled the same in all three languages, since useReason fills it by its
 * name.
 */
export const readySince = text('Prêt depuis le {date}', 'Ready since {date}', 'جاهز منذ {date}');
export const showAll = text('Tout voir', 'Show all', 'عرض الكل');

/**
 * The Record type makes the compiler ask for a text for each range, so a new range cannot be left
 * without a name.
 */
export const ranges: Record<DashboardRange, Text> = {
  today,
  last7: text('7 jours', '7 days', '7 أيام'),
  last30: text('30 jours', '30 days', '30 يومًا'),
  last90: text('90 jours', '90 days', '90 يومًا'),
};
