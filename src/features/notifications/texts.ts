/*
 * Holds the words of the notifications feature. Each text is given in French, English and Arabic,
 * and the order matters because `text` takes them by position. Two words come from the core under
 * the names used here; `all` is the feminine form, to agree with the French "notifications".
 */
import { text } from '#core/l10n/text.ts';

export { allFeminine as all } from '#core/l10n/messages.ts';
export { notifications } from '#core/l10n/words.ts';

/**
 * For a single row. `unread` below labels the tab and is plural in French, so the two cannot be
 * merged although their English is the same.
 */
export const unreadNotification = text('Non lue', 'Unread', 'غير مقروءة');
export const markAllRead = text('Tout marquer comme lu', 'Mark all as read', 'تعليم الكل كمقروء');
export const unread = text('Non lues', 'Unread', 'غير المقروءة');
export const preferences = text('Préférences', 'Preferences', 'التفضيلات');
export const loadFailed = text(
  'Impossible de charger les notifications.',
  "Couldn't load notifications.",
  'تعذّر تحميل الإشعارات.',
);
/**
 * For an empty list of unread notifications; `none` is for the empty list of all.
 */
export const caughtUp = text('Tout est lu', "You're all caught up", 'تمت قراءة كل شيء');
export const none = text(
  'Aucune notification pour le moment',
  'No notifications yet',
  'لا توجد إشعارات حاليًا',
);
export const dismiss = text('Retirer', 'Dismiss', 'إزالة');
/**
 * Describes rules that `EventRow` and `mayChange` carry out, so it has to change together with
 * them.
 */
export const explanation = text(
  "Choisissez comment être prévenu pour chaque événement. Le push annonce ce qui arrive dans l'application, rien d'autre. Les cases verrouillées sont obligatoires.",
  'Choose how you are told about each event. Push announces what arrives in the app, nothing else. Locked boxes are required.',
  'اختر طريقة إعلامك بكل حدث. الإشعار الفوري يعلن ما يصل داخل التطبيق فقط. الخانات المقفلة إلزامية.',
);
export const inApp = text("Dans l'application", 'In the app', 'داخل التطبيق');
export const push = text('Push', 'Push', 'إشعار فوري');
export const requiredChannel = text('Obligatoire', 'Required', 'إلزامي');
export const saved = text('Préférences enregistrées', 'Preferences saved', 'تم حفظ التفضيلات');
export const notSaved = text(
  "Impossible d'enregistrer la préférence.",
  "Couldn't save the preference.",
  'تعذّر حفظ التفضيل.',
);
