/*
 * Wording shared by the settings as a whole: the title, the names of the sections and the notes on
 * when and where settings change. Texts for a single section are kept beside its screen instead.
 */
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

export const settings = text('Paramètres', 'Settings', 'الإعدادات');
export const sectionsLabel = text('Sections des paramètres', 'Settings sections', 'أقسام الإعدادات');

/**
 * The names are found by key, so a key must not be changed without its users. `notifications`
 * reuses the app-wide word, so a change to that word shows here too. The name of `shop` is also
 * quoted in the hint about changing the currency.
 */
export const sections = {
  shop: text('Atelier', 'Shop', 'الورشة'),
  printers: text('Imprimantes', 'Printers', 'الطابعات'),
  language: text('Langue & région', 'Language & region', 'اللغة والمنطقة'),
  devices: text('Appareils & synchronisation', 'Devices & sync', 'الأجهزة والمزامنة'),
  notifications: words.notifications,
  security: text('Sécurité', 'Security', 'الأمان'),
  roles: text('Rôles et permissions', 'Roles & permissions', 'الأدوار والصلاحيات'),
  sms: text('SMS envoyés par Tolvanix', 'SMS sent by Tolvanix', 'رسائل SMS عبر Tolvanix'),
  importExport: text('Import / Export', 'Import / Export', 'الاستيراد / التصدير'),
  support: text('Contacter le support', 'Contact support', 'التواصل مع الدعم'),
};

/**
 * Warns that the values shown can be older than those on the website, since they date from the
 * last sync.
 */
export const readOnly = text(
  "Ces réglages se modifient depuis le site web ; l'application affiche les valeurs de la dernière synchronisation.",
  'These settings are changed on the website; the app shows the values of the last sync.',
  'تُعدَّل هذه الإعدادات من الموقع؛ يعرض التطبيق قيم آخر مزامنة.',
);
export const instant = text(
  "Ces réglages s'appliquent tout de suite.",
  'These settings apply right away.',
  'تُطبَّق هذه الإعدادات فورًا.',
);
export const notSet = text('Non renseigné', 'Not set', 'غير محدد');
