import { text } from '#core/l10n/text.ts';

export const syncStatus = text('État de la synchronisation', 'Sync status', 'حالة المزامنة');
export const syncing = text('Synchronisation…', 'Syncing…', 'جارٍ المزامنة…');
export const syncError = text('Erreur de synchronisation', 'Sync error', 'خطأ في المزامنة');
export const offline = text('Hors ligne', 'Offline', 'غير متصل');
export const synced = text('Synchronisé', 'Synced', 'تمت المزامنة');
export const lastSync = text('Dernière synchro : {time}', 'Last sync: {time}', 'آخر مزامنة: {time}');
export const neverSynced = text('Jamais synchronisé', 'Never synced', 'لم تتم المزامنة بعد');
export const syncNow = text('Synchroniser maintenant', 'Sync now', 'زامِن الآن');
export const viewIssues = text('Voir les problèmes de synchro', 'View sync issues', 'عرض مشاكل المزامنة');
export const workOffline = text(
  'Hors ligne — vos données sont enregistrées sur cet appareil et seront synchronisées.',
  'Offline — your data is saved on this device and will be synced.',
  'دون إنترنت — بياناتك محفوظة على هذا الجهاز وستتم مزامنتها.',
);
export const dismiss = text('Masquer', 'Dismiss', 'إخفاء');
export const view = text('Voir', 'View', 'عرض');
