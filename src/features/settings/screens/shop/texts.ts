import { text } from '#core/l10n/text.ts';

export const identity = text("Identité de l'atelier", 'Shop identity', 'هوية الورشة');
export const shortName = text('Nom court (étiquettes)', 'Short name (labels)', 'الاسم المختصر (الملصقات)');

export const contact = text('Coordonnées', 'Contact details', 'بيانات الاتصال');
export const phones = text('Téléphones', 'Phones', 'أرقام الهاتف');
export const email = text('E-mail', 'Email', 'البريد الإلكتروني');
export const mapLink = text('Lien de la carte', 'Map link', 'رابط الخريطة');

export const openingHours = text("Horaires d'ouverture", 'Opening hours', 'أوقات العمل');
export const closed = text('Fermé', 'Closed', 'مغلق');
