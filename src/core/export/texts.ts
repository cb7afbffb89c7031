/*
 * Texts of the export action and its messages, each in French, English and Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export const exportLabel = text('Exporter', 'Export', 'تصدير');
export const comesLater = text(
  'Export en préparation — vous serez notifié quand il sera prêt.',
  'Preparing the export. You will be notified when it is ready.',
  'جارٍ تحضير التصدير، سيصلك إشعار عندما يكون جاهزًا.',
);
