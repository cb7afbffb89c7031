/*
 * Declares the codes of the notifications for staff, with the label of each in three languages.
 * The set has no fallback: an event that this version does not know reads as undefined, and the
 * caller must handle it. The order of the keys is the order in which pickers and filters show the
 * events.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/** What the server notifies the staff about. */
export const staffEvents = codes({
  case_assigned: text('Réparation assignée', 'Repair assigned', 'إصلاح مُسند'),
  case_overdue: text('Réparation en retard', 'Repair overdue', 'إصلاح متأخر'),
  low_stock: text('Stock bas', 'Low stock', 'مخزون منخفض'),
  low_stock_digest: text('Résumé du stock bas', 'Low stock summary', 'ملخص المخزون المنخفض'),
  payment_received: text('Paiement reçu', 'Payment received', 'دفعة مستلمة'),
  mention: text('Mention dans une note', 'Mention in a note', 'إشارة في ملاحظة'),
  uncollected_reminders_due: text('Rappels à envoyer', 'Reminders to send', 'تذكيرات في انتظار الإرسال'),
  sync_conflict: text('Conflit de synchronisation', 'Sync conflict', 'تعارض في المزامنة'),
  import_finished: text('Import terminé', 'Import finished', 'اكتمل الاستيراد'),
  export_ready: text('Export prêt', 'Export ready', 'التصدير جاهز'),
  backup_ready: text('Sauvegarde prête', 'Backup ready', 'النسخة الاحتياطية جاهزة'),
  backup_failed: text('Échec de sauvegarde', 'Backup failed', 'فشل النسخ الاحتياطي'),
  security_alert: text('Alerte de sécurité', 'Security alert', 'تنبيه أمني'),
  quote_decided_online: text(
    'Devis décidé en ligne',
    'Quote decided online',
    'تم البت في عرض السعر عبر الإنترنت',
  ),
  support_replied: text('Réponses du support', 'Support replies', 'ردود الدعم'),
  sms_quota_reached: text('Quota de SMS atteint', 'SMS quota reached', 'بلوغ حصة SMS'),
});

/**
 * Derived from the keys above, so a new event widens this union, and a `Record<StaffEvent, …>`
 * elsewhere stops compiling until it covers the event.
 */
export type StaffEvent = CodeOf<typeof staffEvents>;
