/*
 * Holds the wording about automatic reminders that go out through a gateway and count against a
 * monthly quota. Each entry gives `text` the French, English and Arabic version, in that order.
 * Names in braces are places that get filled when the text is shown, so they must be spelled the
 * same in all three languages.
 */
import { text } from '#core/l10n/text.ts';

export const explanation = text(
  "Les rappels automatiques aux clients qui n'ont pas récupéré leur appareil partent des téléphones de Tolvanix. Quand le quota du mois est atteint, ils attendent dans « À envoyer ». Les messages que vous envoyez vous-même partent toujours de votre téléphone.",
  "Automatic reminders to customers who have not collected their device go out from Tolvanix's phones. Once the month's quota is used up, they wait under “To send”. Messages that you send yourself always go out from your phone.",
  'تُرسَل التذكيرات التلقائية للزبائن الذين لم يستلموا أجهزتهم من هواتف Tolvanix. عند بلوغ حصة الشهر تبقى في «في انتظار الإرسال». أما الرسائل التي ترسلها بنفسك فتخرج دائمًا من هاتفك.',
);
/**
 * Needs both numbers: with 12 used and a quota of 100, the English reads “12 / 100 SMS this
 * month”. Where there is no limit, nothing could fill the second place, hence the separate text
 * below.
 */
export const usedOfQuota = text(
  '{used} / {quota} SMS ce mois-ci',
  '{used} / {quota} SMS this month',
  '{used} / {quota} رسالة SMS هذا الشهر',
);
export const usedUnlimited = text(
  '{used} SMS ce mois-ci (illimité)',
  '{used} SMS this month (unlimited)',
  'رسائل SMS هذا الشهر: {used} (غير محدود)',
);
export const noServer = text(
  'Impossible de joindre le serveur.',
  'Cannot reach the server.',
  'تعذّر الوصول إلى الخادم.',
);
export const unavailable = text(
  "L'envoi par Tolvanix n'est pas disponible : envoyez depuis votre téléphone.",
  'Sending through Tolvanix is not available: send from your phone.',
  'الإرسال عبر Tolvanix غير متاح: أرسل من هاتفك.',
);
export const sendThroughUs = text(
  'Envoyer les rappels automatiques par Tolvanix',
  'Send automatic reminders through Tolvanix',
  'إرسال التذكيرات التلقائية عبر Tolvanix',
);
export const manageOnly = text(
  'Seuls les membres qui gèrent les réglages peuvent changer cette option.',
  'Only members who manage the settings can change this option.',
  'وحدهم الأعضاء الذين يديرون الإعدادات يمكنهم تغيير هذا الخيار.',
);
export const notSaved = text(
  "Le réglage n'a pas été enregistré. Réessayez.",
  'The setting was not saved. Try again.',
  'لم يُحفَظ الإعداد. أعد المحاولة.',
);
export const resets = text(
  'Le compteur repart à zéro le 1er du mois.',
  'The counter resets on the 1st of each month.',
  'يُعاد العداد إلى الصفر في أول كل شهر.',
);
/**
 * The ways in brackets are the ones that the send sheet offers: its two channels and its copy
 * button. Keep them in step if a channel is added there.
 */
export const exhausted = text(
  'Quota de SMS du mois atteint : envoyez depuis votre téléphone (WhatsApp, SMS ou copie).',
  "This month's SMS quota is used up: send from your phone (WhatsApp, SMS or copy).",
  'تم بلوغ حصة SMS لهذا الشهر: أرسل من هاتفك (WhatsApp أو SMS أو النسخ).',
);
