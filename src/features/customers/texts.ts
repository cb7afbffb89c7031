/*
 * Holds the words for customers and their fields, each in French, English and Arabic. `text`
 * receives three plain strings, so only their order tells the languages apart, and a swap would go
 * unnoticed by the type checker. `customers` is passed on from the shared words and has to be
 * changed there.
 */
import { text } from '#core/l10n/text.ts';

export { customers } from '#core/l10n/words.ts';

export const newCustomer = text('Nouveau client', 'New customer', 'زبون جديد');
export const merge = text('Fusionner', 'Merge', 'دمج');
export const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
export const needsInternet = text(
  "Cette action a besoin d'internet. Vérifiez la connexion puis réessayez.",
  'This action needs the internet. Check the connection and try again.',
  'يحتاج هذا الإجراء إلى الإنترنت. تحقق من الاتصال ثم أعد المحاولة.',
);

// The names of a customer's fields.

export const companyName = text("Nom de l'entreprise", 'Company name', 'اسم الشركة');
export const email = text('E-mail', 'Email', 'البريد الإلكتروني');
export const address = text('Adresse', 'Address', 'العنوان');
export const wilaya = text('Wilaya', 'Wilaya', 'الولاية');
export const city = text('Ville', 'City', 'المدينة');
export const smsLocale = text('Langue des messages', 'Message language', 'لغة الرسائل');
export const phones = text('Téléphones', 'Phones', 'أرقام الهاتف');
export const tags = text('Tags', 'Tags', 'الوسوم');
export const lastVisit = text('Dernière visite', 'Last visit', 'آخر زيارة');
/**
 * All three languages are given even where the wording is the same.
 */
export const vip = text('VIP', 'VIP', 'VIP');
