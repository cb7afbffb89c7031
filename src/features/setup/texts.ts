/*
 * Holds the wording of the set-up in French, English and Arabic, in that order; swapped arguments
 * would show the wrong language. Components pass an entry to `t` to get the text in the current
 * language. Names in braces are filled in by the caller, so they must be the same in the three
 * languages and match the names that the caller passes.
 */
import { text } from '#core/l10n/text.ts';

/**
 * `StepPage` looks the title up by the step, so the keys must be the names of the steps. The title
 * for `shop` also heads the screen while the progress loads, when loading fails and when access is
 * denied.
 */
export const titles = {
  shop: text('Votre atelier', 'Your shop', 'ورشتك'),
  activity: text('Que réparez-vous ?', 'What do you repair?', 'ماذا تصلّح؟'),
  currency_documents: text(
    'Comment vos prix et vos reçus doivent-ils apparaître ?',
    'How should your prices and receipts look?',
    'كيف تريد أن تظهر أسعارك ووصولاتك؟',
  ),
  printing: text('Impression', 'Printing', 'الطباعة'),
  team: text('Votre équipe', 'Your team', 'فريقك'),
};
/**
 * A step without a subtitle is listed as undefined, so that the lookup by step covers each key.
 * `StepPage` then leaves the subtitle out.
 */
export const subtitles = {
  shop: text(
    'Ces informations apparaissent sur vos reçus et étiquettes.',
    'This information appears on your receipts and labels.',
    'تظهر هذه المعلومات على الوصولات والملصقات.',
  ),
  activity: text(
    'Nous préchargeons les catégories, pannes courantes et la garantie par défaut.',
    'We preload categories, common problems and the default warranty.',
    'سنحمّل الفئات والأعطال الشائعة والضمان الافتراضي.',
  ),
  currency_documents: undefined,
  printing: text(
    'Reçus et étiquettes. Vous pourrez passer cette étape et configurer plus tard.',
    'Receipts and labels. You can skip this step and set up later.',
    'الوصولات والملصقات. يمكنك تخطي هذه الخطوة والإعداد لاحقًا.',
  ),
  team: text(
    'Invitez vos techniciens et réceptionnistes par SMS depuis « Utilisateurs ». Avec le lien, ils choisissent leur mot de passe ; leur code PIN se définit ensuite dans « Mon profil ».',
    'Invite your technicians and receptionists by SMS from “Users”. With the link they choose their password; they set a PIN later in “My profile”.',
    'ادعُ التقنيين وموظفي الاستقبال برسالة SMS من «المستخدمون». يختارون كلمة مرورهم عبر الرابط، ثم يحددون رمز PIN من «ملفي الشخصي».',
  ),
};
/**
 * The place counts from 1: the second of five steps reads "Step 2 of 5". The same text labels the
 * progress bar.
 */
export const stepCount = text(
  'Étape {step} sur {count}',
  'Step {step} of {count}',
  'الخطوة {step} من {count}',
);
/**
 * Replaces the general "next" label on the last step only.
 */
export const finish = text('Terminer', 'Finish', 'إنهاء');
export const skip = text('Passer', 'Skip', 'تخطّي');
/**
 * Leaves the set-up without saving the current step, unlike the skip button, which records the
 * step as skipped and goes on to the next.
 */
export const finishLater = text('Terminer plus tard', 'Finish later', 'إنهاء لاحقًا');

export const shopName = text("Nom de l'atelier", 'Shop name', 'اسم الورشة');
export const address = text('Adresse', 'Address', 'العنوان');
export const wilaya = text('Wilaya', 'Wilaya', 'الولاية');
export const commune = text('Commune', 'Commune', 'البلدية');
/**
 * Used for each phone line, so two numbers have the same label.
 */
export const shopPhone = text("Téléphone de l'atelier", 'Shop phone', 'هاتف الورشة');
export const addNumber = text('Ajouter un numéro', 'Add a number', 'إضافة رقم');
export const email = text('E-mail (optionnel)', 'Email (optional)', 'البريد الإلكتروني (اختياري)');
/**
 * The numbers come from the chosen presets: the problems are added up, and the days are the
 * longest warranty among them. The Arabic text puts the number of problems in brackets, so the
 * noun does not have to agree with it.
 */
export const preloaded = text(
  '{problems} pannes courantes et une garantie par défaut de {days} jours seront préchargées. Vous pourrez tout modifier depuis le site web.',
  '{problems} common faults and a default {days}-day warranty will be preloaded. You can change everything on the website.',
  'سيتم تحميل الأعطال الشائعة مسبقًا (عددها: {problems}) مع ضمان افتراضي مدته {days} يومًا. يمكنك تعديل كل شيء من الموقع.',
);

export const currency = text('Monnaie', 'Currency', 'العملة');
/**
 * Looked up by currency code for each option in the list, so a currency added to `currencies`
 * needs a name here as well.
 */
export const currencyNames = {
  DZD: text('Dinar algérien', 'Algerian dinar', 'الدينار الجزائري'),
  EUR: text('Euro', 'Euro', 'اليورو'),
  USD: text('Dollar US', 'US dollar', 'الدولار الأمريكي'),
};
/**
 * Shown below the disabled currency field, as the reason why it cannot be changed.
 */
export const currencyLocked = text(
  "La monnaie ne peut plus changer : l'atelier a déjà des réparations ou des paiements.",
  'The currency can no longer change: the shop already has repairs or payments.',
  'لا يمكن تغيير العملة: لدى الورشة إصلاحات أو مدفوعات بالفعل.',
);
export const taxes = text('Taxes (TVA)', 'Taxes (VAT)', 'الضرائب (TVA)');
/**
 * Shown beside the tax switch only while it is off; with taxes on, the switch has no detail.
 */
export const taxesOff = text(
  'désactivé — les prix sont TTC',
  'off — prices include tax',
  'معطّلة — الأسعار شاملة الضريبة',
);
export const legalDetails = text('Mentions légales', 'Legal details', 'البيانات القانونية');
export const conditions = text(
  'Pied de reçu / conditions',
  'Receipt footer / conditions',
  'تذييل الوصل / الشروط',
);
export const conditionsHelp = text(
  'Modèle prérempli — modifiable à tout moment dans Paramètres › Atelier.',
  'Prefilled template — editable any time in Settings › Shop.',
  'نموذج معبّأ مسبقًا — يمكن تعديله في أي وقت من الإعدادات › الورشة.',
);
export const bilingual = text('Reçu bilingue FR + AR', 'Bilingual receipt FR + AR', 'وصل بلغتين FR + AR');
export const bilingualDetail = text(
  'le texte arabe est ajouté à côté du français',
  'Arabic text is added beside the French',
  'يُضاف النص العربي إلى جانب الفرنسي',
);

export const receiptPrinter = text('Imprimante de reçus', 'Receipt printer', 'طابعة الوصولات');
/**
 * The keys are the receipt sizes as they are stored, and the printing step looks up each known
 * size here. The names are plain strings, because they read the same in the three languages; only
 * the details are translated.
 */
export const receiptPapers = {
  '58mm': { name: '58 mm', detail: text('ticket étroit', 'narrow ticket', 'تذكرة ضيقة') },
  '80mm': { name: '80 mm', detail: text('ticket standard', 'standard ticket', 'تذكرة عادية') },
  a4: { name: 'A4', detail: text('imprimante bureau', 'office printer', 'طابعة مكتبية') },
};
export const workAlone = text(
  'Je travaille seul — passer cette étape',
  'I work alone — skip this step',
  'أعمل وحدي — تخطّي هذه الخطوة',
);
export const ready = text('Votre atelier est prêt', 'Your shop is ready', 'ورشتك جاهزة');
export const toDashboard = text('Aller au tableau de bord', 'Go to the dashboard', 'الذهاب إلى لوحة التحكم');

/**
 * Like the messages after it, this names what is needed and not the field, since it is meant to
 * stand beside that field.
 */
export const phoneMissing = text(
  'Au moins un téléphone est requis.',
  'At least one phone is required.',
  'مطلوب هاتف واحد على الأقل.',
);
/**
 * The activity step shows this when it is submitted without a chosen preset.
 */
export const nothingChosen = text(
  'Choisissez au moins un élément.',
  'Choose at least one item.',
  'اختر عنصرًا واحدًا على الأقل.',
);
export const digitsOnly = text('Chiffres uniquement.', 'Digits only.', 'أرقام فقط.');
/**
 * The limits are written out in each language, so a change to the accepted form has to be made in
 * the three texts.
 */
export const rcForm = text(
  '5 à 30 caractères : chiffres, lettres majuscules, « / », « - ».',
  '5 to 30 characters: digits, capital letters, "/" and "-".',
  'من 5 إلى 30 خانة: أرقام وحروف كبيرة و«/» و«-».',
);
