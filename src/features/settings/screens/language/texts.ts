/*
 * Wording for the language and region settings: labels, hints and the names of the document
 * languages. The entries are constants in French, English and Arabic, which the screen looks up
 * with its `t` function. Only the document languages are chosen by a stored code; the others are
 * used directly.
 */
import { languageNames } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';

export const appLanguage = text("Langue de l'application", 'App language', 'لغة التطبيق');
export const onThisDevice = text(
  "Sur cet appareil, pour tous ceux qui l'utilisent.",
  'On this device, for everybody who uses it.',
  'على هذا الجهاز، لكل من يستعمله.',
);

export const languages = text('Langues', 'Languages', 'اللغات');
export const documentLanguage = text(
  'Langue des documents imprimés',
  'Printed documents language',
  'لغة الوثائق المطبوعة',
);
/**
 * Takes over each entry of `languageNames`, so a language added there becomes a document language
 * too. The bilingual entry is added here because it is a choice for documents and not a language
 * of the app. `Object.entries` makes the keys plain strings, so any stored code can be looked up,
 * and an unknown one gives undefined.
 */
export const documentLanguages = new Map([
  ...Object.entries(languageNames),
  [
    'bilingual_fr_ar',
    text('Bilingue français / arabe', 'Bilingual French / Arabic', 'ثنائي اللغة فرنسي / عربي'),
  ],
]);

export const formats = text('Formats', 'Formats', 'الصيغ');
export const digitsWhere = text(
  'Sur les documents et dans les messages en arabe.',
  'On documents and in messages in Arabic.',
  'على الوثائق وفي الرسائل باللغة العربية.',
);
export const dateFormatWhere = text(
  'Dans les messages aux clients.',
  'In messages to customers.',
  'في الرسائل إلى الزبائن.',
);
export const digits = text('Chiffres', 'Digits', 'الأرقام');
/**
 * The sample digits are the same in all three languages, because they show what the setting prints
 * and not how the reader's language writes numbers.
 */
export const arabicIndic = text(
  'Arabes-indiens (٠١٢٣٤٥٦٧٨٩)',
  'Arabic-Indic (٠١٢٣٤٥٦٧٨٩)',
  'هندية عربية (٠١٢٣٤٥٦٧٨٩)',
);
export const latin = text('Latins (0123456789)', 'Latin (0123456789)', 'لاتينية (0123456789)');
export const dateFormat = text('Format de date', 'Date format', 'صيغة التاريخ');

export const zoneAndCurrency = text(
  'Fuseau horaire et devise',
  'Time zone and currency',
  'المنطقة الزمنية والعملة',
);
/**
 * Stands under the heading for both time zone and currency, but explains the zone only. The rule
 * for the currency is in `currencyStays`.
 */
export const zoneExplained = text(
  "Le fuseau fixe le début de « aujourd'hui » dans les tableaux de bord et les dates promises.",
  'The time zone sets when "today" starts on dashboards and promised dates.',
  'تحدد المنطقة الزمنية بداية «اليوم» في لوحات التحكم والتواريخ الموعودة.',
);
export const zone = text('Fuseau horaire', 'Time zone', 'المنطقة الزمنية');
export const currency = text('Devise', 'Currency', 'العملة');
/**
 * Quotes the label of the shop section, “Atelier” / “Shop”, so renaming that section means
 * changing this sentence in each language as well.
 */
export const currencyStays = text(
  "Se change sous « Atelier » tant qu'il n'y a ni réparation ni paiement.",
  'Changed under “Shop” as long as there is no repair or payment.',
  'تُغيَّر من «الورشة» ما دام لا يوجد أي إصلاح أو دفعة.',
);
