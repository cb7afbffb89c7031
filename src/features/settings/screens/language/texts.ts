import { languageNames } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';

export const appLanguage = text("Langue de l'application", 'App language', 'لغة التطبيق');
export const onThisDevice = text(
  "Sur cet appareil, pour tous ceux qui l'utilisent.",
  'On this device, for everybody who uses it.',
  'على هذا الجهاز، لكل من يستخدمه.',
);

export const languages = text('Langues', 'Languages', 'اللغات');
export const eachTheirOwn = text(
  'Chaque utilisateur peut choisir sa propre langue dans son profil.',
  'Each user can pick their own language in their profile.',
  'يمكن لكل مستخدم اختيار لغته في ملفه الشخصي.',
);
export const documentLanguage = text(
  'Langue des documents imprimés',
  'Printed documents language',
  'لغة الوثائق المطبوعة',
);
export const documentLanguages = new Map([
  ...Object.entries(languageNames),
  [
    'bilingual_fr_ar',
    text('Bilingue français / arabe', 'Bilingual French / Arabic', 'ثنائي اللغة فرنسي / عربي'),
  ],
]);

export const formats = text('Formats', 'Formats', 'الصيغ');
export const formatsExplained = text(
  'Affichage des chiffres, des dates et des heures.',
  'How digits, dates and times are shown.',
  'عرض الأرقام والتواريخ والأوقات.',
);
export const digits = text('Chiffres', 'Digits', 'الأرقام');
export const arabicIndic = text(
  'Arabes-indiens (٠١٢٣٤٥٦٧٨٩)',
  'Arabic-Indic (٠١٢٣٤٥٦٧٨٩)',
  'هندية عربية (٠١٢٣٤٥٦٧٨٩)',
);
export const latin = text('Latins (0123456789)', 'Latin (0123456789)', 'لاتينية (0123456789)');
export const dateFormat = text('Format de date', 'Date format', 'صيغة التاريخ');
export const timeFormat = text("Format de l'heure", 'Time format', 'صيغة الوقت');
export const twelveHours = text('12 heures (2:30 PM)', '12-hour (2:30 PM)', '12 ساعة (2:30 م)');
export const dayOfHours = text('24 heures (14:30)', '24-hour (14:30)', '24 ساعة (14:30)');
export const firstWeekday = text('Premier jour de la semaine', 'First day of the week', 'أول يوم في الأسبوع');

export const zoneAndCurrency = text(
  'Fuseau horaire et devise',
  'Time zone and currency',
  'المنطقة الزمنية والعملة',
);
export const zoneExplained = text(
  "Le fuseau fixe le début de « aujourd'hui » dans les tableaux de bord et les dates promises.",
  'The time zone sets when "today" starts on dashboards and promised dates.',
  'تحدد المنطقة الزمنية بداية «اليوم» في لوحات التحكم والتواريخ الموعودة.',
);
export const zone = text('Fuseau horaire', 'Time zone', 'المنطقة الزمنية');
export const currency = text('Devise', 'Currency', 'العملة');
export const currencyStays = text(
  'Contactez le support pour changer de devise.',
  'Contact support to change currency.',
  'اتصل بالدعم لتغيير العملة.',
);
