/*
 * Wording for the shop's details in the settings, in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Describes the layout of the screen (“at the end of this page”) and which details the guided
 * set-up can change. It has to be edited when either of these changes.
 */
export const changedWhere = text(
  "Le nom, l'adresse, les téléphones et l'e-mail se modifient dans la mise en place guidée, en bas de cette page. Le reste se modifie depuis le site web.",
  'Name, address, phones and email are changed in the guided set-up, at the end of this page. The rest is changed on the website.',
  'يُعدَّل الاسم والعنوان وأرقام الهاتف والبريد الإلكتروني من الإعداد الموجّه أسفل هذه الصفحة، والباقي من الموقع.',
);

export const identity = text("Identité de l'atelier", 'Shop identity', 'هوية الورشة');
export const shortName = text('Nom court (étiquettes)', 'Short name (labels)', 'الاسم المختصر (الملصقات)');

export const contact = text('Coordonnées', 'Contact details', 'بيانات الاتصال');
export const phones = text('Téléphones', 'Phones', 'أرقام الهاتف');
export const email = text('E-mail', 'Email', 'البريد الإلكتروني');
export const mapLink = text('Lien de la carte', 'Map link', 'رابط الخريطة');

export const openingHours = text("Horaires d'ouverture", 'Opening hours', 'أوقات العمل');
/**
 * Shown in place of hours for a weekday that has no entry.
 */
export const closed = text('Fermé', 'Closed', 'مغلق');
