import { text } from '#core/l10n/text.ts';

export { customers } from '#core/l10n/words.ts';

export const newCustomer = text('Nouveau client', 'New customer', 'زبون جديد');
export const individual = text('Particulier', 'Individual', 'فرد');
export const business = text('Entreprise', 'Business', 'شركة');
export const merge = text('Fusionner', 'Merge', 'دمج');
export const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
export const needsInternet = text(
  "Cette action a besoin d'internet. Vérifiez la connexion puis réessayez.",
  'This action needs the internet. Check the connection and try again.',
  'يحتاج هذا الإجراء إلى الإنترنت. تحقق من الاتصال ثم أعد المحاولة.',
);
