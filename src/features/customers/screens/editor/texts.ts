import { text } from '#core/l10n/text.ts';

export { remove } from '#core/l10n/messages.ts';
export { name, notes, type } from '#core/l10n/words.ts';
export { address, city, companyName, email, phones, smsLocale, tags, wilaya } from '../../texts.ts';

export const editCustomer = text('Modifier le client', 'Edit customer', 'تعديل الزبون');
export const addPhone = text('Ajouter un téléphone', 'Add a phone', 'إضافة رقم هاتف');
export const phoneNumber = text('Numéro de téléphone', 'Phone number', 'رقم الهاتف');
export const primary = text('Principal', 'Primary', 'أساسي');
export const smsLocaleHint = text(
  'Langue des SMS et messages WhatsApp sur ses réparations.',
  'Language of the SMS and WhatsApp messages about their repairs.',
  'لغة رسائل SMS وWhatsApp حول إصلاحاته.',
);
export const tagsHint = text(
  'Séparés par des virgules, 10 maximum.',
  'Comma-separated, 10 at most.',
  'مفصولة بفواصل، 10 كحد أقصى.',
);
export const consent = text(
  'Accepte de recevoir des offres',
  'Accepts marketing messages',
  'يقبل تلقي العروض',
);
export const wrongName = text(
  'Saisissez un nom de 2 à 120 caractères.',
  'Enter a name of 2 to 120 characters.',
  'أدخل اسمًا من 2 إلى 120 حرفًا.',
);
export const wrongCompany = text(
  "Saisissez le nom de l'entreprise.",
  'Enter the company name.',
  'أدخل اسم المؤسسة.',
);
export const wrongNif = text(
  'Le NIF compte 15 chiffres.',
  'The NIF has 15 digits.',
  'الرقم الجبائي مكوّن من 15 رقمًا.',
);
export const samePhone = text(
  'Ce numéro est déjà saisi.',
  'This number is already entered.',
  'هذا الرقم مُدخل مسبقًا.',
);
export const wrongTags = text(
  '10 tags de 30 caractères au maximum.',
  '10 tags of 30 characters at most.',
  '10 وسوم كحد أقصى، 30 حرفًا لكل وسم.',
);
export const wrongWilaya = text(
  'Saisissez le numéro de la wilaya (1 à 58).',
  'Enter the wilaya number (1 to 58).',
  'أدخل رقم الولاية (من 1 إلى 58).',
);
export const saved = text('Client enregistré.', 'Customer saved.', 'تم حفظ الزبون.');
export const notSaved = text(
  "Impossible d'enregistrer le client.",
  'Could not save the customer.',
  'تعذّر حفظ الزبون.',
);
export const openOwner = text('Ouvrir {name}', 'Open {name}', 'فتح {name}');
