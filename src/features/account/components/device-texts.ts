/*
 * Gathers the words for the list of devices and for the dialog that ends a device's access, in
 * French, English and Arabic. The list takes its titles, its empty and error messages, the badges
 * and the detail lines from here. The dialog picks one entry of `revocations` by its scope and
 * takes title, explanation and button from it, then the message for afterwards. Names in braces
 * are filled by the component that shows the text.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Serves both as the page title and as the label of the choice between own and all devices.
 */
export const sessionsAndDevices = text('Sessions et appareils', 'Sessions and devices', 'الجلسات والأجهزة');
export const myDevices = text('Mes appareils', 'My devices', 'أجهزتي');
export const allDevices = text('Tous les appareils', 'All devices', 'كل الأجهزة');
export const loadFailed = text(
  'Impossible de charger les appareils.',
  'Could not load the devices.',
  'تعذّر تحميل الأجهزة.',
);
export const noDevice = text('Aucun appareil connecté.', 'No device signed in.', 'لا يوجد جهاز متصل.');

// Details of a device.
export const thisDevice = text('Cet appareil', 'This device', 'هذا الجهاز');
export const sharedCounter = text('Poste partagé', 'Shared counter', 'جهاز مشترك');
/**
 * The default badge for a device with a `revokedAt`; `DeviceRow` accepts another word through its
 * `revoked` prop.
 */
export const revoked = text('Révoqué', 'Revoked', 'مُبطَل');
export const userLine = text('Utilisateur : {user}', 'User: {user}', 'المستخدم: {user}');
/**
 * `{time}` arrives as text that is already formatted, here and in `lastSync`.
 */
export const seen = text('Vu {time}', 'Seen {time}', 'آخر نشاط {time}');
/**
 * Takes the place of `seen` when the device has no `lastSeenAt`.
 */
export const neverSeen = text('Jamais vu', 'Never seen', 'لا يوجد نشاط');
export const lastSync = text('Dernière synchro : {time}', 'Last sync: {time}', 'آخر مزامنة: {time}');

/** The two ways to end a device's access. */
export const revocations = {
  logout: {
    title: text('Déconnecter {device} ?', 'Log out {device}?', 'تسجيل خروج {device}؟'),
    message: text(
      "L'appareil devra se reconnecter à sa prochaine connexion à internet.",
      'The device will have to sign in again the next time it is online.',
      'سيتعين على الجهاز تسجيل الدخول من جديد عند اتصاله القادم بالإنترنت.',
    ),
    label: text('Déconnecter', 'Log out', 'تسجيل الخروج'),
    done: text('Appareil déconnecté.', 'Device logged out.', 'تم تسجيل خروج الجهاز.'),
  },
  offline_access: {
    title: text('Révoquer {device} ?', 'Revoke {device}?', 'إبطال وصول {device}؟'),
    message: text(
      "L'appareil sera bloqué à sa prochaine connexion. Tant qu'il reste hors ligne, il garde ses données et continue de fonctionner.",
      'The device is blocked at its next connection. For as long as it stays offline, it keeps its data and goes on working.',
      'سيُحظر الجهاز عند اتصاله القادم. ما دام دون إنترنت، يحتفظ ببياناته ويواصل العمل.',
    ),
    label: text("Révoquer l'accès hors ligne", 'Revoke offline access', 'إبطال الوصول دون إنترنت'),
    done: text("Accès de l'appareil révoqué.", 'Device access revoked.', 'تم إبطال وصول الجهاز.'),
  },
};
/**
 * Shown for the `offline_access` scope alone, like `wipeLabel`. Being optional, a blank reason is
 * dropped before the request.
 */
export const reasonLabel = text('Motif (facultatif)', 'Reason (optional)', 'السبب (اختياري)');
export const wipeLabel = text(
  "Effacer les données de l'appareil",
  "Wipe the device's data",
  'مسح بيانات الجهاز',
);
